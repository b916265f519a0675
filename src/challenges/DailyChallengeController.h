#pragma once
// Today's tasks: the server chooses and counts them, and this holds the last copy that it has told. A task is known by
// its bucket, from 0 on.

#include <set>
#include <string>

#include "challenges/DailyChallengeData.h"
#include "challenges/TaskProgress.h"
#include "foundation/AbstractController.h"

struct DailyChallengeNewTask;
struct DailyChallengeTaskReward;
struct DailyChallengeWithReceipt;
struct MilestoneReward;
template <class T>
struct ResponsePayload;

class DailyChallengeController : public AbstractController<DailyChallengeController> {
 public:
  static constexpr int kBuckets = 3;

  // ---- What there is
  bool IsFeatureEligible() const;
  int unlockLevel = 4;  // of the player
  const DailyChallengeData& Data() const { return data_; }
  const DailyChallengeData::Task* TaskIn(int bucketId) const;  // null for none
  int GetTaskIdForBucket(int bucketId) const;                  // -1 for none
  std::string GetCTA(int bucketId) const;
  std::int64_t GetRefreshEndTime() const;                          // ms until the next day, negative after it
  std::string NameOf(const DailyChallengeData::Task& task) const;  // in the language of the app, if the server has it
  static bool IsReached(const DailyChallengeData::Task& task) { return task.taskProgress[0] >= task.taskProgress[1]; }
  static bool IsDue(const DailyChallengeData::Task& task) { return IsReached(task) && !task.isCompleted; }

  // How a task stands with the server: `Lost` when it can't be trusted, until it is fetched anew.
  enum class State { Open, Collected, Loading, Lost };
  State StateOf(int bucketId) const;
  bool IsBusy(int bucketId) const { return busy_.contains(bucketId); }  // something of it is on its way
  bool HasFailed() const;                                               // all are lost
  bool KeepsTasks() const;                                              // what he has begun stays when the day ends

  // ---- For the lobby's button
  int RewardsAvailableToCollect() const;
  bool CheckIfAnyTaskCompleted() const;    // and its reward is not collected
  bool ShownNewTaskNotifForToday() const;  // there are new ones that he hasn't seen
  void SetDcIdPopupVisited();              // he sees them now

  // ---- What the server tells beside other things
  void OnDailyChallengeResponse(DailyChallengeData data);
  void OnTaskProgressionReceived(const std::vector<DailyChallengeProgression>& progression);

  // ---- Requests. The board shows how they end.
  void FetchDailyChallengeData(bool resetAll);
  void RefreshWhenOver();  // the same by itself, as the day ends
  void CollectTaskReward(int bucketId);
  void CollectMilestoneReward();
  void GetNextTask(int bucketId, bool isTaskReplace);  // after a collected one, or in place of one

  // ---- A film that moves a task by one
  bool IsVideoAvailable() const;
  void TriggerAd(int bucketId);

  bool showInAppReviewPopupOnExit = false;  // the player is asked how he likes the game as the board goes

 protected:
  void Initialize() override;

 private:
  static constexpr int kMilestone = -1;  // beside the buckets that are busy

  int GetLanguageIndex() const;
  void SetLanguageText();  // of the names that are shown
  DailyChallengeData::Task* TaskAt(int bucketId);
  void UpdateTaskProgress(const DailyChallengeProgression& progress);
  void InitFailureView(const std::string& message);
  void InitFailureView(int bucketId, const std::string& message);

  void OnFetched(int changes, ResponsePayload<DailyChallengeWithReceipt>& reply);
  void OnTaskReward(int bucketId, const std::string& day, ResponsePayload<DailyChallengeTaskReward>& reply);
  void OnMilestoneReward(const std::string& day, ResponsePayload<MilestoneReward>& reply);
  void OnNewTask(int bucketId, bool isTaskReplace, const std::string& day,
                 ResponsePayload<DailyChallengeNewTask>& reply);

  void OnAdsAvailable();
  void OnAdReward(bool error);
  void OnAdClosed(bool error, bool hasPaid);

  DailyChallengeData data_;
  std::int64_t endsAt_ = 0, fetchedAt_ = 0;  // ms since 1970
  std::set<int> lost_, busy_;
  bool isFetching_ = false, areAllLoading_ = false;
  int changes_ = 0;  // that the player has made; what was asked for before the last one is old

  struct Film {
    int bucketId = -1, taskId = -1;
    int done = 0;  // before it
  };
  std::optional<Film> film_;  // that is being watched
};
extern template void AbstractController<DailyChallengeController>::Make();
inline DailyChallengeController& DailyChallenges() { return DailyChallengeController::Instance(); }
