// Examples: developer tools.

#include "app/Preview.h"
#include "board/BurgerMenu.h"
#include "board/DebugComponent.h"
#include "engine/Entity.h"

namespace {

const Example kPanel("DebugPanel-table", [] {
  engine::FindObject<BurgerMenu>()->OnKeyBackClickedInternal();
  engine::FindObject<DebugComponent>()->OnDebugClicked();
});

}  // namespace
