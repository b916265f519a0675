#pragma once
// What the popups share from which a game begins: the bet, the colour, the video chat and the way to the table.

#include <cstdint>
#include <string>

#include "foundation/Constants.h"
#include "foundation/Enums.h"
#include "popups/PopupBase.h"

namespace engine {
class Button;
class Label;
class Toggle;
}  // namespace engine

// As bets and prizes are written on all of them: "2,500", "2.50 M".
std::string BetText(std::int64_t coins);
// The rules of a kind of game, above the popup that asks for them.
void ShowRules(RuleType ruleType, bool isTeamGame);

class StartPopup : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  // What it is opened for.
  struct Wish {
    RuleType ruleType = RuleType::NONE;
    GameType gameType = GameType::NONE;
    std::string pid;  // of the friend whom a table is for
    bool isOffline = false, showInvite = false;
    bool isVideoEnabled = false;  // not read yet: who has the video chat is offered it all the same
  };
  virtual void Initialize(const Wish& wish) = 0;
  void RemoveCloseButton() { ShowCloseButton(false); }  // until it is opened anew
  GameType GetGameType() const { return gameType_; }

  void OnPopupEnable() override;
  void OnPopupDisable() override;

  // ---- The bet
  void UpdateBetAmount(int betIndex);
  void PlusButton() { StepBet(1); }
  void MinusButton() { StepBet(-1); }
  void SelectBetAmount(std::int64_t betAmount);  // of the next start only, whatever is shown
  void ResetBetAmount() { betAmount_ = -1; }

  // ---- The start
  void OnStartClicked();
  void ResetSpinner();
  void OnVideoAudioEnableDisable(bool isOn);

  // ---- Other ways
  void JoinPrivateTable();  // by its code
  void OnInviteFriendsButtonClicked();

 protected:
  void OnCreate() override;

  virtual const char* Place() const = 0;  // in telemetry: "online"
  virtual void Join(std::int64_t bet, bool isVideoEnabled) = 0;

  void Take(const Wish& wish);
  void ChooseDefaultBet();
  std::string ModeName() const;  // "parcheesi_2v2"
  void CountRules(std::string_view about) const;
  static void Click(const char* sound);

  engine::Ref<engine::Label> BetTxt, winBetTxt;
  engine::Ref<engine::Button> plusButton, minusButton, StartButton;
  engine::Ref<engine::Toggle> Toggle_AudioVideo;

  RuleType ruleType_ = RuleType::NONE;
  GameType gameType_ = GameType::NONE;
  TeamPartnerType partnerType_ = TeamPartnerType::NONE;
  engine::Color pawnColor_ = Constants::kRed;  // the one chosen last
  std::string pid_;
  bool forOffline_ = false, showInvitePlayer_ = false;
  int currentScreenIndex_ = 0;
  int betIndex_ = 0;

 private:
  GameType TypeOfBets() const;
  std::int64_t BetAt(int index) const;
  void StepBet(int way);
  void ShowCloseButton(bool isShown);
  void joinRoom();
  bool AskForPermissionsIfVideoEnabled();  // whether the game may begin meanwhile
  void RefuseVideo();

  std::int64_t betAmount_ = -1;  // set from outside; -1 for none

  OPERATIONS(PlusButton, MinusButton, OnStartClicked, JoinPrivateTable, OnInviteFriendsButtonClicked)
  FIELDS(BetTxt, winBetTxt, plusButton, minusButton, StartButton, Toggle_AudioVideo)
};
