#pragma once
// How far a player has come in the quest events, what they give him, and what skipping a task costs him. An event has
// seven milestones, one for each day, and each of them some tasks.

#include <string>
#include <vector>

#include "engine/Json.h"
#include "foundation/OrderedMap.h"

// ---- Progress

struct EventTask {
  std::string id_;
  int progress_ = 0;
};

struct EventMilestone {
  std::string id_;                  // its number
  bool isAvailableToUser_ = false;  // open already
  OrderedMap<std::string, EventTask> TasksData;
};

struct DaruEvent {
  static constexpr int kMilestones = 7;

  // From {"1":{"task id":progress}}: the milestones that are open. Without any data it is an event to come.
  DaruEvent(const engine::Json& eventData, std::string id);
  DaruEvent() = default;

  std::string Id;
  bool dataInitialized_ = false;  // there was data
  OrderedMap<int, EventMilestone> milestoneData_;
};

// ---- Rewards, as kinds ("coins", "dice") and values

struct TaskRewardData {
  OrderedMap<std::string, std::string> rewards_;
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

// ---- As documents and receipts tell them, by event id

struct QuestData {
  OrderedMap<std::string, DaruEvent> EventsData;
  OrderedMap<std::string, EventRewardData> EventReward;
  OrderedMap<std::string, DaruSkipConfig> SkipConfig;

  void Deserialize(const engine::Json& document);
};
