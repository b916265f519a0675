#pragma once
// The event of some days in which keys are earned. The server counts them; here is the last copy that it has told, and
// the way to the next one.

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "actions/IAction.h"
#include "config/ThemeRecords.h"
#include "foundation/AbstractController.h"
#include "minievents/MiniEventRecords.h"

struct MiniEventProgression;
struct MiniEventsWithReceipt;
struct ResponseOutcome;
struct UncollectedRewardWithReceipt;
template <class T>
struct ResponsePayload;

class MiniEventController : public AbstractController<MiniEventController> {
 public:
  // ---- The event of now. Answers replace it, so nobody keeps what this hands out.
  const ::MiniEventsData* MiniEventsData() const { return data_ ? &*data_ : nullptr; }  // null for none
  void SetMiniEventData(std::optional<::MiniEventsData> data);
  // His keys and the doubling, as the server tells them beside other answers; a negative count is no news.
  void UpdateMilestoneProgressData(const MiniEventProgression& progress);

  bool IsFeatureEligible() const;
  bool IsMiniEventRunning() const { return IsIn(MiniEventsState::Started); }
  bool IsMiniEventInPromo() const { return IsIn(MiniEventsState::Promotion); }
  bool IsMiniEventFinalRewardCollected() const { return IsIn(MiniEventsState::Ended) && data_->isChestCollected; }
  bool IsMiniEventsUnlocked() const { return data_ && (data_->isUnlocked || data_->isAutoUnlock); }
  bool CanShowPromo() const { return IsMiniEventInPromo() || (IsMiniEventRunning() && !IsMiniEventsUnlocked()); }
  bool CanShowFtue() const { return IsMiniEventInPromo() || IsMiniEventRunning(); }
  bool HasLobbyButton() const { return CanShowFtue() || IsMiniEventFinalRewardCollected(); }
  bool IsBoosted() const;  // keys count more for a while

  // ---- How it looks; none until that has been downloaded
  std::optional<::MiniEventAssetConfig> MiniEventAssetConfig() const;
  bool IsAssetDownloaded() const { return MiniEventAssetConfig().has_value(); }
  bool VerifyAssetBundle() const;  // with all that this device needs
  int GetLanguageIndex() const;    // in the names of tasks

  // ---- Milestones, while it runs. The last one is the grand reward.
  bool IsChestReward() const;  // that is next
  const MiniEventReward& GetMilestoneReward() const;
  int GetMilestoneTarget() const { return GetMilestoneReward().point; }
  bool CanCollect() const { return data_->MilestoneProgression >= GetMilestoneTarget(); }

  // ---- What the player asks for. He is told when there is no network.
  void GetMiniEvents();
  void UnlockMiniEvents();
  void CollectMilestoneReward();
  void GetBoosterOnCash();
  bool IsLoadingData() const { return requests_ > 0; }

  // ---- Rewards of an earlier event, by "coins", "cash" and "chest"
  using RewardData = std::map<std::string, int, std::less<>>;
  const RewardData& GetUncollectedRewards(const MiniEventsUncollectedRewards& told);  // takes them over
  const RewardData& UncollectedRewards() const { return rewardData_; }
  bool HasUncollectedRewards() const;
  void CollectUncollectedReward();

  // ---- Films: one doubles the keys for a while, the other one brings some
  bool MiniEventAdAvailable() const;
  bool BonusAdAvailable() const;
  void TriggerAd();
  void TriggerBonusAd();

  // ---- For the lobby
  bool animateLobby = false;          // keys that he has earned are still to be shown there
  int GetUncollectedRewards() const;  // its green count
  void CheckAndShowLobbyButtonNotif() const;
  void MarkMiniEventVisited() const;

  // ---- For the popups
  void InitFailureView(const std::string& message, bool firelog) const;  // they can't show what was asked for
  // Coins and cash fly from there to the counters. What follows happens at the latest when they are stopped.
  void FlyReward(const engine::Ref<engine::Entity>& from, std::int64_t coins, std::int64_t cash,
                 std::function<void()> then = {});
  void ForceStopCoinFlyAction();

 protected:
  void Initialize() override;

 private:
  bool IsIn(MiniEventsState state) const { return data_ && data_->state == state; }
  void ShowKeys() const;
  void SetLanguageText();

  // ---- Its way through time
  bool IsOutdated() const;
  void WaitForNextState();
  void AskForNextState();
  void EndBoost();
  void OnNetworkChange();
  void Remind();

  // ---- Requests
  template <class Reply, class F>
  void Post(const char* path, F take);
  void AskForEvent(const char* path, bool isTapped);
  void Refresh();
  void Recover(const char* message, const ResponseOutcome& reply);
  void TakeEvent(std::optional<::MiniEventsData> told);
  void OnMilestoneCollected(bool isLast, ResponsePayload<MiniEventsWithReceipt>& reply);
  void OnUncollectedRewardCollected(ResponsePayload<UncollectedRewardWithReceipt>& reply);
  void EndFlight();

  // ---- Films
  void RegisterListners();
  void OnAdsAvailabilityChange();
  void OnAdsReward();
  void OnAdsClosed();
  void OnBonusAdsReward();
  void OnBonusAdsClosed();

  std::optional<::MiniEventsData> data_;
  RewardData rewardData_;
  bool isReminded_ = false;                                            // of one thing in each run
  int tries_ = 0;                                                      // to get a state that should have come by now
  int requests_ = 0;                                                   // on their way
  int changes_ = 0;                                                    // by the player
  bool isCollecting_ = false, isClaiming_ = false, isBuying_ = false;  // until the server has answered
  ActionPtr coinFlyAction_;
  std::function<void()> afterFlight_;
};
extern template void AbstractController<MiniEventController>::Make();
inline MiniEventController& MiniEvents() { return MiniEventController::Instance(); }
