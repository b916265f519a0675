#include "board/PlayerComponent.h"

#include "board/Parts.h"
#include "board/PowerupLayer.h"
#include "engine/Template.h"
#include "foundation/Questions.h"
#include "rules/GameRule.h"

COMPONENT(PlayerComponent)

void PlayerComponent::InitializePlayer(int playerIndex, bool isOffline) { index_ = playerIndex; }

void PlayerComponent::ShowPlayerUi() { entity().SetActive(true); }

void PlayerComponent::HidePlayerUi() {
  ResetUI();
  entity().SetActive(false);
}

void PlayerComponent::ResetUI() {
  HideHand();
  ResetGift();
}

void PlayerComponent::SetProfileFlip(int seat, bool isPassAndPlay) {
  if (ProfilePicComponent) ProfilePicComponent->SetLocalAngles({0, 0, isPassAndPlay ? -90.0f * seat : 0});
}

void PlayerComponent::TogglePlayerComponentForFTUE(bool value) {
  for (const Object& part : {ChatBtnLayer, EmojiBtnLayer, GiftMasterNode}) Show(part, value);
}

void PlayerComponent::Activate() {
  const bool hasTwoDice = IsParchisiMode(Ask().ruleType());
  Show(DoubleDiceHolder, hasTwoDice);
  Show(DiceHolder, !hasTwoDice);
}

void PlayerComponent::Deactivate(bool canReset, bool hideDice) {
  Show(DoubleDiceHolder, !hideDice);
  Show(DiceHolder, false);
}

void PlayerComponent::SetVCTransforms() {}
void PlayerComponent::ResetPlayer() {}
void PlayerComponent::SetDiceId(const GamePlayer& player) {}
void PlayerComponent::SetDiceSkins() {}
bool PlayerComponent::IsAutoBotOn() const { return false; }
void PlayerComponent::HideHand() {}
void PlayerComponent::ResetGift() {}
