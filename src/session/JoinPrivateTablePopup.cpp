#include "session/JoinPrivateTablePopup.h"

#include "board/BurgerMenu.h"
#include "board/ComponentHolder.h"
#include "board/InGameHudComponent.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "foundation/Feedback.h"
#include "foundation/Numbers.h"
#include "session/GameController.h"
#include "session/PrivateTableLayer.h"
#include "session/TableInvitation.h"

COMPONENT(JoinPrivateTablePopup)

void JoinPrivateTablePopup::Initialize(bool isHost, const std::string& privateKey, std::int64_t betAmount) {
  BetContainer->SetActive(!isHost);
  BetAmount->SetText(Utils::GetLocaleNumber(betAmount, {.compressToK = true}));
  Utils::HideSpinner(StartButton->entity());
  StartButton->entity().SetActive(isHost);
  StartButton->SetInteractable(GameController::Instance().CanShowStartButton());
  invitation_->SetPrivateKey(privateKey);
}

void JoinPrivateTablePopup::StartGame() { StartPrivateGame(*StartButton); }

bool JoinPrivateTablePopup::OnBack() {
  if (const auto game = engine::FindObject<ComponentHolder>())
    game->InGameHudComponent->BurgerMenu->OnKeyBackClickedInternal();
  return true;
}
