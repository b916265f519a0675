#include "startup/SceneComponent.h"

#include "engine/Touch.h"
#include "foundation/SoundManager.h"
#include "popups/PopupController.h"
#include "startup/ApplicationController.h"
#include "startup/SceneController.h"

COMPONENT(SceneComponent)

void SceneComponent::OnFrame() {
  if (!engine::BackKey::IsPressed()) return;
  PlaySound(SOUNDS::CLICK_2);
  PopupController& popups = PopupController::Instance();
  if (popups.IsActive(POPUPS.EXIT_CONFIRMATION)) {
    SoundManager::Instance().StopAllSounds();
    if (!SceneController::Instance().IsQuitScene()) ApplicationController::Instance().QuitApplication();
  } else if (!popups.TryClosingActivePopup()) {
    OnKeyBack();
  }
}
