#pragma once
// A player's seat at the table: picture, dice, buttons. The seat whose player sits at this device is the local one.

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"

class AutoBot;
class Dice;
class ExtraValueHandler;
class GamePlayer;
class PowerupLayer;

class PlayerComponent : public engine::Component {
 public:
  using Object = engine::Ref<engine::Entity>;

  // Set-up and visibility
  void InitializePlayer(int playerIndex, bool isOffline);
  void ShowPlayerUi();
  void HidePlayerUi();
  void ResetUI();
  // Where players sit around one device, each can read his own picture.
  void SetProfileFlip(int seat, bool isPassAndPlay);
  void SetColor(const engine::Color& color) { color_ = color; }
  void TogglePlayerComponentForFTUE(bool value);  // chat, emoji and gift buttons
  void SetVCTransforms();                         // places of a game with video
  int PlayerIndex() const { return index_; }      // -1 for an empty seat

  // Turns and dice
  void Activate();
  void Deactivate(bool canReset, bool hideDice);
  void ResetPlayer();
  engine::Ref<::Dice> Dice() const;                // of a game with one die
  std::vector<engine::Ref<::Dice>> Dices() const;  // of a game with two, also while they are hidden
  void SetDiceId(const GamePlayer& player);
  void SetDiceSkin();
  void SetDiceSkins();
  void EnableDiceOverlay();  // the throw is wasted
  void DisableDiceOverlay(bool forceDisable);
  void ShowExtraValue(int value);
  bool IsAutoBotOn() const;  // the server plays for him
  void ShowHand();           // points at the dice
  void HideHand();

  // Another roll, and power-ups
  void CheckAndEnablePowerupLayer(bool value);
  void SetNewPowerUpLayerState(bool value);
  void SetReRollButtonColourState(bool isEnabled);
  void StartStopRerollTimer(bool startTimer);
  void UpdateReRollTimerAndShowNudge(int nudgeId, float newTime);
  void OnDiceReRollClicked();
  bool HasClickedReRoll() const { return clickedForReRoll_; }
  void ResetReRollClick() { clickedForReRoll_ = false; }
  bool IsFreeReRoll = false;

  // Chat and gifts
  void HideQuickChatPopup();
  void showEmoji(const std::string& emoji);
  void showFloatingChat(const std::string& message);
  void addMsgToChatPopup(const std::string& message, int source, const std::string& userName, int playerIndex);
  void ResetGift();

  // Parts
  engine::Ref<::PowerupLayer> PowerupLayer;
  Object ProfilePicComponent;

 private:
  Object DiceHolder, DoubleDiceHolder;  // for one die, for two
  Object ChatBtnLayer, EmojiBtnLayer, GiftMasterNode;

  int index_ = -1;
  engine::Color color_;
  bool clickedForReRoll_ = false;

  FIELDS(PowerupLayer, ProfilePicComponent, DiceHolder, DoubleDiceHolder, ChatBtnLayer, EmojiBtnLayer, GiftMasterNode)
};
