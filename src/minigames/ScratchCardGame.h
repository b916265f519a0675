#pragma once
// The counter of the fair: a card of each level is scratched, and a thief may come.

#include "engine/Sound.h"
#include "engine/Template.h"
#include "minigames/ScratchCards.h"

struct RuvurarAredeUnlockedRewardsDto;

class RuvurarAredeGameLayerComponent : public engine::Component {
 public:
  void Begin();  // with the run as it stands
  void End();
  bool OnBack();  // the back key: true when it asks first whether to end the run

  // ---- Taps
  void OnClickCollectAllGrantedRewards();
  void OnCLickGiveUp();
  void OnClickDeductGems();

  // ---- Answers
  void OnCardOpened(const RuvurarAredeUnlockedRewardsDto* card);
  void OnBombRemoved(bool isRemoved);
  void OnRunEnded(bool hasEnded);
  void ShowButtons();  // also when the network comes or goes

 protected:
  void OnCreate() override;

 private:
  using Part = engine::Ref<engine::Entity>;
  using Card = engine::Ref<RuvurarAredeCardsController>;

  void InitializeCards();
  void OnScratchStart(RuvurarAredeCardsController& card);
  void RevealAllCards(std::vector<RuvurarAredeUserRewardDto> missed);
  void PlayThiefAnimation();
  void ShowJackpotToaster();
  void ReplaceDescriptionText();
  void UpdateLevelScrollView();
  void LendPurse(bool isLent);

  std::vector<Card> cards_;
  engine::Ref<RuvurarAredeRewardLayerComponent> tray_;
  engine::Template badge_;
  Part levels_, title_, hud_, back_, collect_, giveUp_, pay_, thief_, toaster_, description_;
  engine::Ref<engine::Label> descriptionText_, payText_;
  engine::Clip thiefSound_, jackpotSound_;

  std::vector<engine::Ref<RuvurarAredeLevelScroll>> badges_;
  Card opened_;             // until the next level, or until its bomb is removed
  int level_ = 0;           // on the counter
  bool isOn_ = false;       // the player is here
  bool isOpening_ = false;  // a card, until all has been seen
  bool hasFailed_ = false;  // the last request

  OPERATIONS(OnClickCollectAllGrantedRewards, OnCLickGiveUp, OnClickDeductGems)
  FIELDS(cards_, tray_, badge_, levels_, title_, hud_, back_, collect_, giveUp_, pay_, thief_, toaster_, description_,
         descriptionText_, payText_, thiefSound_, jackpotSound_)
};
