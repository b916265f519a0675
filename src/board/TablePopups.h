#pragma once
// Small popups of the table.

#include <vector>

#include "engine/Entity.h"
#include "engine/Picture.h"
#include "popups/PopupBase.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

// ---- Takes a player out of a game around one device

class PlayerKickCard : public engine::Component {
 public:
  void SetCardInfo(const std::string& name, const engine::Color& color);
  void MarkSelected(bool selected) { TickSprite->SetActive(selected); }

 private:
  engine::Ref<engine::Label> PlayerName;
  engine::Ref<engine::Image> PawnSprite;
  engine::Ref<engine::Entity> TickSprite;
  engine::Sprite RedPawn, GreenPawn, BluePawn, YellowPawn;

  FIELDS(PlayerName, PawnSprite, TickSprite, RedPawn, GreenPawn, BluePawn, YellowPawn)
};

class PlayerKickPopup : public PopupBase, public IPopupEnable {
 public:
  void OnPopupEnable() override { RefreshCards(); }
  void RefreshCards();
  void OnPlayerSelected(int index);  // of the cards
  void OnRemovePressed();

 private:
  void Select(int index);  // -1 for none

  std::vector<engine::Ref<PlayerKickCard>> PlayerCards;
  std::vector<int> listed_;  // the players on the first cards, by their index in the room
  int selectedCard_ = -1;

  OPERATIONS(OnPlayerSelected, OnRemovePressed)
  FIELDS(PlayerCards)
};

// ---- What is played, for what

class TableInfoPopupComponent : public PopupBase, public IPopupEnable {
 public:
  void OnPopupEnable() override;
  void OnInfoPressed();  // the rules
  void OnOkPressed();

 private:
  engine::Ref<engine::Label> RuleText, PlayerCountText, EntryFeeText, WinAmountText;
  engine::Ref<engine::Entity> money_, rules_;  // a game on this device costs nothing

  OPERATIONS(OnInfoPressed, OnOkPressed)
  FIELDS(RuleText, PlayerCountText, EntryFeeText, WinAmountText, money_, rules_)
};

// ---- What power-ups are, and how they are used. It opens at the page that was read last.

class PowerupInfoPopup : public PopupBase {
 public:
  void NextButton() { Turn(true); }
  void PreviousButton() { Turn(false); }

 private:
  void Turn(bool toSecond);

  engine::Ref<engine::Entity> Rules, HowtoUse;

  OPERATIONS(NextButton, PreviousButton)
  FIELDS(Rules, HowtoUse)
};
