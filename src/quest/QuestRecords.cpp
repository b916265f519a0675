#include "quest/QuestRecords.h"

#include "foundation/KeyTables.h"

using engine::Json;

DaruEvent::DaruEvent(const Json& eventData, std::string id) : Id(std::move(id)), dataInitialized_(!eventData.IsNull()) {
  int highest = 0;
  if (eventData.IsObject()) {
    for (const auto& [key, tasks] : eventData.Members()) {
      const std::optional<int> number = WholeNumber(key);
      if (!number || *number < 1) continue;
      highest = std::max(highest, *number);
      EventMilestone& milestone = milestoneData_[*number] = {std::string(key), true, {}};
      if (!tasks.IsObject()) continue;
      for (const auto& [task, progress] : tasks.Members())
        milestone.TasksData[std::string(task)] = {std::string(task), progress.Int()};
    }
  }
  for (int number = std::min(highest, kMilestones) + 1; number <= kMilestones; ++number)
    milestoneData_[number] = {fmt::format("{}", number), false, {}};
}

static TaskRewardData ReadTaskReward(const Json& data) {
  TaskRewardData made;
  if (!data.IsObject()) return made;
  for (const auto& [kind, value] : data.Members()) {
    if (kind == "defaultRewardId" || kind == "conditions") continue;
    if (kind == "collected" && value.IsBool())
      made.hasCollected_ = value.Bool();
    else if (value.IsNumber() || value.IsText())
      made.rewards_[std::string(kind)] = value.Text();
  }
  return made;
}

void MilestoneRewardData::Deserialize(const Json& data) {
  for (const auto& [key, reward] : data.Members()) {
    if (key == "rewardValue")
      static_cast<TaskRewardData&>(*this) = ReadTaskReward(reward);
    else
      taskRewardData_[std::string(key)] = ReadTaskReward(reward);
  }
}

void EventRewardData::Deserialize(const Json& data) { ReadFitting(data, milestoneData_); }

void MilestoneSkipConfig::Deserialize(const Json& data) {
  for (const auto& [key, value] : data.Members()) {
    TaskSkipConfig task;
    if (key == "skipRemaining") {
      if (!value.IsNumber()) continue;
      skipRemaining_ = value.Int();
    } else if (value.IsObject()) {
      ReadFitting(value, {{"skipArr", task.skipValues_}});
      if (value.Has("type"))
        task.moneyType_ = value["type"].Text() == "coins" ? QuestWalletType::COINS : QuestWalletType::CASH;
    }
    taskSkipConfig_[std::string(key)] = std::move(task);
  }
}

void DaruSkipConfig::Deserialize(const Json& data) { ReadFitting(data, milestoneSkipConfifgs_); }

void QuestData::Deserialize(const Json& document) {
  ReadFitting(document, {{"newQuestRewards", EventReward}, {"questSkipObj", SkipConfig}});
  if (const Json events = document["eventData"]; events.IsObject())
    for (const auto& [id, data] : events.Members()) EventsData[std::string(id)] = DaruEvent(data, std::string(id));
}
