#pragma once
// The game of the three hats. The server deals the prizes and picks the one that is won; here is the last turn that it
// has told, and the one that follows.

#include "chests/Loot.h"
#include "foundation/AbstractController.h"
#include "minigames/HatTrickRecords.h"

template <class T>
struct ResponsePayload;

enum class HatTrickGameState {
  NEW,              // the free turn is due
  PAYMENT_PENDING,  // another one can be bought
  PAYMENT_DONE,     // and is not yet played
};

class HatTrickController : public AbstractController<HatTrickController> {
 public:
  bool isEligibleForFeature() const;
  bool CanShowFtue() const { return isEligibleForFeature() && currentHatTrickGameState == HatTrickGameState::NEW; }
  std::int64_t TimeLeftForFreePlay() const;  // ms; 0 when it is due

  void OnUserGetResponse();   // the player has a new turn
  void UpdateHatVariables();  // the state may have changed with the time
  HatTrickGameState currentHatTrickGameState = HatTrickGameState::NEW;

  // ---- The turn on the stage
  const HatTrickUserRewardDto& Turn() const { return hatTrickUserRewardDto_; }
  void initializeHatTrickRewardObject();  // the next one comes to it
  void FetchTurn();                       // it may have been dealt anew
  void CollectReward();
  void BuyTurn();
  // It was played: what was won leaves its list, and the next one waits. The prize is the player's as he sees it.
  void setCollectReward(HatTrickUserRewardDto played);
  void ShowPrize();

  // ---- For the view
  engine::Event<> OnNewPrizes;        // lie under the hats
  engine::Event<bool> OnCollected;    // false: he can pick again
  engine::Event<bool> OnPaymentDone;  // false: he hasn't got the cash

 private:
  void SetFetchReward(HatTrickUserRewardDto turn);
  void KeepTime(const HatTrickUserRewardDto& turn) const;
  void Remind() const;
  template <class F>
  void Post(const char* path, F take);

  HatTrickUserRewardDto hatTrickUserRewardDto_;
  Loot prize_;                                    // that he has still to see
  bool isCollecting_ = false, isBuying_ = false;  // until the server has answered
  bool isPriceUnknown_ = false;                   // no answer has told whether it was paid
  int changes_ = 0;                               // that he has asked for
};
extern template void AbstractController<HatTrickController>::Make();

Loot LootOf(const HatTrickReward& reward);
