#include "board/GameComponent.h"

#include "board/Board.h"
#include "board/BoardQuestions.h"
#include "board/ComponentHolder.h"
#include "board/InGameHudComponent.h"
#include "engine/Template.h"
#include "foundation/Telemetry.h"
#include "lobby/PopupController.h"

COMPONENT(GameComponent)

void GameComponent::OnFrame() {
  if (!PopupController::Instance().GetResultPopup()) SceneComponent::OnFrame();
}

bool GameComponent::OnKeyBack() {
  Telemetry::Count({.counter = "button", .count = 1, .kingdom = "ingame_back"});
  if (!holder_) holder_ = engine::FindObject<ComponentHolder>();
  if (!holder_) return true;
  if (AskGame().isFirstBotRoom())
    holder_->GetBoard()->ToggleBurgerMenuOfSkipLayer();
  else if (holder_->InGameHudComponent)
    holder_->InGameHudComponent->BurgerMenu->OnKeyBackClickedInternal();
  return true;
}
