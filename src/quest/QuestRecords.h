#pragma once
// How far a player has come in the quest events, what they give him, and what skipping a task costs him. An event has
// seven milestones, one for each day, and each of them some tasks.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Enums.h"
#include "quest/QuestConfig.h"

// ---- Rewards, as kinds ("coins", "dice") and values

struct TaskRewardData {
  QuestRewards rewards_;
  bool hasCollected_ = false;
};

struct MilestoneRewardData : TaskRewardData {
  OrderedMap<std::string, TaskRewardData> taskRewardData_;  // by task id

  void Deserialize(const engine::Json& data);
};

struct EventRewardData {
  OrderedMap<int, MilestoneRewardData> milestoneData_;

  void Deserialize(const engine::Json& data);
};

// ---- Prices of skipping

enum class QuestWalletType { NONE, COINS, CASH };

struct TaskSkipConfig {
  std::vector<int> skipValues_;  // the last one without any progress, the first near the end
  QuestWalletType moneyType_ = QuestWalletType::NONE;
};

struct MilestoneSkipConfig {
  OrderedMap<std::string, TaskSkipConfig> taskSkipConfig_;  // by task id
  int skipRemaining_ = 0;                                   // tasks that may still be skipped

  void Deserialize(const engine::Json& data);
};

struct DaruSkipConfig {
  OrderedMap<std::string, MilestoneSkipConfig> milestoneSkipConfifgs_;  // by the number of the milestone

  void Deserialize(const engine::Json& data);
};

// ---- The events. Their data, rewards and skip prices come apart, the configuration later still; QuestController joins
// them. What there is no definition for is not done, and gives and costs nothing.

struct EventTask {
  std::string id_;
  int progress_ = 0;  // up to the target

  const DaruTaskConfig* taskConfig_ = nullptr;  // within that of the event
  std::optional<TaskRewardData> rewardData_;
  TaskSkipConfig skipConfig_;

  const DaruTaskConfig& Config() const;  // an empty one while there is none
  int GetMaxQtyToConsider() const { return Config().getMaxQtyToConsider(); }
  RuleType GetMode() const;
  bool HasCompleted() const { return taskConfig_ && progress_ == GetMaxQtyToConsider(); }
  bool HasCollectedReward() const { return rewardData_ && rewardData_->hasCollected_; }
  bool CanShowRedDot() const {
    return HasCompleted() && rewardData_ && !rewardData_->hasCollected_;
  }  // it can be taken
  QuestRewards GetRewards() const;
  std::int64_t GetSkipValue() const;  // less, the nearer it is to the target
  QuestWalletType GetSkipWalletType() const;
};

struct EventMilestone {
  std::string id_;                  // its number
  bool isAvailableToUser_ = false;  // open already
  OrderedMap<std::string, EventTask> TasksData;

  const DaruMilestoneConfig* milestoneConfig_ = nullptr;  // within that of the event
  std::optional<TaskRewardData> rewardConfig_;            // that of the day itself
  int skipRemaining_ = 0;                                 // tasks that may still be skipped

  void UpdateConfig(const DaruMilestoneConfig& config);
  void UpdateReward(const MilestoneRewardData& data);
  void UpdateSkip(const MilestoneSkipConfig& config);

  int Number() const;
  const EventTask* GetTask(const std::string& id) const;  // null for none
  std::int64_t GetTimeLeftForStart() const { return milestoneConfig_ ? milestoneConfig_->GetTimeLeftForStart() : 0; }
  std::int64_t GetSkipValue() const { return milestoneConfig_ ? milestoneConfig_->unlockValue : 0; }  // to open it now
  bool CanShowSkip() const { return skipRemaining_ > 0; }
  bool HasCompletedAllTasks() const;
  bool HasCollectedAllTaskRewards() const;
  bool HasCollectedRewards() const { return rewardConfig_ && rewardConfig_->hasCollected_; }
  bool CanShowRedDot() const { return HasCompletedAllTasks() && rewardConfig_ && !rewardConfig_->hasCollected_; }
  int HasUncollectedRewards() const;      // how many can be taken
  QuestRewards GetRewards() const;        // of the day
  QuestRewards GetAllRewards() const;     // what is still to be had of the day and its tasks
  std::string GetProgressString() const;  // for telemetry
};

struct DaruEvent {
  static constexpr int kMilestones = 7;

  // From {"1":{"task id":progress}}: the milestones that are open. Without any data it is an event to come.
  DaruEvent(const engine::Json& eventData, std::string id);
  DaruEvent() = default;

  std::string Id;
  bool dataInitialized_ = false;  // there was data
  OrderedMap<int, EventMilestone> milestoneData_;

  // ---- Joining. Each stops at the first day, and within a day at the first task, that it knows nothing of.
  void UpdateConfig(std::shared_ptr<const DaruEventConfig> config);
  void UpdateReward(const EventRewardData& data);
  void UpdateSkip(const DaruSkipConfig& config);
  void UpdatePersonalizedData(const std::string& unlockedEventId, int levelToUnlock);
  void UpdateEventUnlock(const std::string& unlockedEventId) { hasUnlockedEvent_ = unlockedEventId == Id; }
  const DaruEventConfig& Config() const;  // an empty one while there is none
  int LevelToUnlock() const { return levelToUnlock_; }

  // ---- Its stage
  bool IsEventValidAndRunning() const;
  QuestEventState GetEventState() const;
  std::string StageText() const;  // for telemetry
  bool isLevelLocked() const;
  std::int64_t GetPromotionTimeLeft() const;  // ms, negative once it has passed
  std::int64_t GetStartTimeLeft() const;
  std::int64_t GetEndTimeLeft() const;
  std::int64_t GetTimeToUnlockNextMilestone() const;  // ms; of an event to come that to its start; -1 for none

  // ---- Its days; null for none
  const EventMilestone* GetMilestoneData(int number) const;
  const EventMilestone* GetCurrentMilestone() const;  // the last one that is open
  int GetLowestUncollectedMilestone() const;          // that the island opens at
  MilestoneState GetMilestoneState(int number) const;
  std::string GetMilestoneStateText(int number) const;  // for telemetry
  bool HasCollectedAllTaskRewardsForMilestone(int number) const;

  // ---- Its rewards
  int HasUncollectedRewards() const;   // how many can be taken
  QuestRewards GetGrandPrize() const;  // of the last day
  bool IsDicePresent(const std::string& id) const { return HasReward("dice", id); }
  bool IsFramePresent(const std::string& id) const { return HasReward("frame", id); }
  std::string GetDiceId() const;                         // the first one; empty for none
  std::vector<std::string> GetAssetBundlesUsed() const;  // by its dice and frames
  bool CanShowRedSkipUI() const { return Config().skip_type == "red_cross"; }

 private:
  bool HasReward(const std::string& kind, const std::string& id) const;

  std::shared_ptr<const DaruEventConfig> config_;
  bool hasRewards_ = false, hasSkips_ = false;  // the records have come
  bool hasUnlockedEvent_ = false;
  int levelToUnlock_ = 0;
};

// ---- As documents and receipts tell them, by event id

struct QuestData {
  OrderedMap<std::string, DaruEvent> EventsData;
  OrderedMap<std::string, EventRewardData> EventReward;
  OrderedMap<std::string, DaruSkipConfig> SkipConfig;

  void Deserialize(const engine::Json& document);
};
