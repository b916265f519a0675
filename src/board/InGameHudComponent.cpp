#include "board/InGameHudComponent.h"

#include "engine/Template.h"

COMPONENT(BurgerMenu)
COMPONENT(InGameHudComponent)

void BurgerMenu::OnKeyBackClickedInternal() {}

void InGameHudComponent::RefreshValues() {}
