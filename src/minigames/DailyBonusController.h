#pragma once
// The bonus for coming back every day. The server's balance holds it already; the player's counters get it as he
// collects it.

#include <cstdint>

#include "foundation/AbstractController.h"
#include "minigames/DailyBonusRecords.h"
#include "player/UserModel.h"

class GenericImagePopup;
struct ReceiptGetResponse;
struct UserGetResponseData;

class DailyBonusController : public AbstractController<DailyBonusController> {
 public:
  // ---- What the server has told. These keep back what the popup is going to show.
  void OnUserGetResponse(const UserGetResponseData& user);
  void OnReceiptGet(const ReceiptGetResponse& receipt);
  void OnClaimBonusResponse(const ClaimDailyBonusResponse& reply);

  bool IsInitialized() const { return isInitialized_; }          // the server has told when the next one is due
  bool IseligibleForBonus() const { return eligibleForBonus_; }  // one waits to be seen
  std::int64_t TimeToBonus() const;                              // s
  bool IsEligibleForProgressiveBonus() const;                    // else the fixed one is shown
  const ProgressiveDailyBonusMeta& Days() const { return days_; }
  const Balance& Reward() const { return reward_; }  // the last one that was granted, once

  // ---- Popups
  void ShowLoginRewardPopUp();                       // two items for who logs in, which he wears in the next game
  void ShowWaiting();                                // if there is a bonus to collect
  void ShowDailyBonusPopup(bool isFromLobbyButton);  // or the time to the next one; only in the lobby
  void ShowAdsMilestonePopup();                      // the track of films, once the bonus is collected
  engine::Event<> OnTold;                            // an open popup begins anew
  bool BeginShowing() { return std::exchange(eligibleForBonus_, false); }  // true for a bonus to collect

  // ---- Collecting
  void OnFilmPaid();  // the reward once more
  Balance Collect();  // what was kept back, which the counters get now

 private:
  void Take(std::int64_t secondsLeft, bool isGranted, const DailyBonusMeta& fixed,
            const ProgressiveDailyBonusMeta& days);
  void Offer();
  Balance OfToday() const;
  void KeepBack(const Balance& granted);
  static void ShowGift(GenericImagePopup& popup);
  void PlayWithGift();

  std::int64_t timeToDailyBonus_ = 0;  // s since 1970
  bool eligibleForBonus_ = false, isInitialized_ = false, loginRewardPopUpShown_ = false;
  DailyBonusMeta fixed_;
  ProgressiveDailyBonusMeta days_;
  Balance reward_, kept_;
};
extern template void AbstractController<DailyBonusController>::Make();
