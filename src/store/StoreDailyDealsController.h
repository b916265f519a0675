#pragma once
// Today's deals of the store. Each can be taken once, and the server has new ones when their time is over.

#include "engine/Math.h"
#include "foundation/AbstractController.h"
#include "store/StoreDailyDeals.h"
#include "store/StoreRecords.h"

template <class T>
struct ResponsePayload;

class StoreDailyDealsController : public AbstractController<StoreDailyDealsController> {
 public:
  void OnUserGetResponse(const StoreDailyDealsModel& deals) { Take(deals); }

  // ---- What there is
  bool isEligibleForFeature() const;
  const StoreDailyDealsModel& fetchStoreDailyDeals() const;
  // {"cash":"20"}, or empty for a deal that brings nothing known.
  static GrantItems GetGrantItemDictionaryDailyDeals(const StoreDailyDealsReward::StoreDailyDealsRewardType& reward);
  std::int64_t TimeLeftForNextRefresh() const;  // ms
  engine::Event<> OnDealsChanged;

  // ---- Requests
  void getRewardConfig(bool shouldEnableLobbyNotification);  // new ones
  // Takes one. Its reward flies from there.
  void claimRewardConfig(const std::string& dealId, engine::Vec3 from);
  engine::Event<const std::string&> OnClaimEnd;  // also when it has failed

  // ---- Questions of the lobby
  bool shouldShowLobbyNotifacationDot();  // until one is taken
  bool CanShowFtue() const;               // a free one waits

 private:
  void Take(const StoreDailyDealsModel& deals);
  void OnClaimed(const StoreDailyDealsReward::Price& price, engine::Vec3 from,
                 ResponsePayload<StoreDailyDealsModel>& reply);
  void showRewardGrant(const RewardsGranted& granted, engine::Vec3 from) const;

  bool lobbyNotificationDotBoolean_ = true;
};
extern template void AbstractController<StoreDailyDealsController>::Make();
