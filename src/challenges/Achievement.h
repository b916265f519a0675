#pragma once
// A set of long-running tasks with stars: what the configuration says of it and how far a player has come.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/Json.h"

struct AchievementTaskConfig {
  std::string Variant;  // of the experiment: chooses the thresholds and rewards
};

struct AchievementConfig {
  tsl::ordered_map<std::string, AchievementTaskConfig> TaskConfiguration;  // by task id
  tsl::ordered_map<std::string, std::vector<std::string>> TaskList;        // achievement id to task ids
};

struct AchievementTask {
  int progressQuantity_ = 0;
  int rewardedTaskQuantity_ = 0;  // the progress up to which stars are claimed
};

class Achievement {
 public:
  // From {"task id":{"progress_quantity":3,"reward":0}}.
  Achievement(const engine::Json& achievementData, std::string id);

  const std::string& Id() const { return id_; }
  // In the order of the configuration once there is one.
  const tsl::ordered_map<std::string, AchievementTask>& TaskData() const { return taskData_; }
  // Null until an update succeeded.
  const std::shared_ptr<const AchievementConfig>& Config() const { return config_; }

  // Orders the tasks as the configuration lists them and adds those that are missing.
  void UpdateConfig(std::shared_ptr<const AchievementConfig> config, std::vector<float> notifThresholds);

 private:
  std::string id_;
  tsl::ordered_map<std::string, AchievementTask> taskData_, received_;
  std::shared_ptr<const AchievementConfig> config_;
  std::vector<float> notifThresholds_;  // fractions of a star's target
};

// Of a document or a reply with "achievementData" and "achievementId"; none without either.
std::optional<Achievement> ParseAchievement(const engine::Json& document);

// What the server knows of the running season.
struct AchievementAPIResponse {
  std::optional<Achievement> AchievementData;

  void Deserialize(const engine::Json& data) { AchievementData = ParseAchievement(data); }
};
