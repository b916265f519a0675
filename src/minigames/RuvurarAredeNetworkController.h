#pragma once
// Scratching against the server: it deals the cards, and gives what was won when the run ends.

#include "foundation/AbstractController.h"
#include "minigames/ScratchCardRecords.h"

struct RuvurarAredeRewardsCollectionDto;
struct RuvurarAredeUnlockedRewardsDto;
template <class T>
struct ResponsePayload;

class RuvurarAredeNetworkController : public AbstractController<RuvurarAredeNetworkController> {
 public:
  // One at a time: nothing happens while another one waits for its answer. A failure is told to the player.
  bool IsBusy() const { return isBusy_; }
  void OpenCard();
  bool RemoveBombCard();  // true when it is on its way; else the player has been told what is missing
  void CollectRewards();  // ends the run; while a bomb lies open, all is lost
  void TakeEnd(const RuvurarAredeRewardsCollectionDto& end);

  engine::Event<const RuvurarAredeUnlockedRewardsDto*> OnCardOpened;  // null: it stays closed
  engine::Event<bool> OnBombRemoved;                                  // whether it is gone
  engine::Event<bool> OnRunEnded;                                     // or goes on

  // ---- What he has collected last, until he has seen it
  const std::vector<RuvurarAredeUserRewardDto>& Prizes() const { return prizes_; }
  void ShowPrizes();  // they join his money

 private:
  template <class T, class F>
  void Post(const char* path, F take);
  void TellFailure() const;

  std::vector<RuvurarAredeUserRewardDto> prizes_;
  bool isBusy_ = false;
  bool mayBePaid_ = false;  // the thief, though no answer has come
};
extern template void AbstractController<RuvurarAredeNetworkController>::Make();
