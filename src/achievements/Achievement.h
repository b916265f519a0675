#pragma once
// Long-running tasks that give up to three stars each: what the configuration says of them, and how far a player is.

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Json.h"
#include "foundation/OrderedMap.h"

// ---- The configuration

struct AchievementRewardConfig {
  std::int64_t Coins = 0, Cash = 0;
  int Xp = 0;
};

struct AchievementTaskConfig {
  std::string Title;                                       // its fixed name, by which code finds it: "DICE_HUNTER"
  std::string Label, Description;                          // tokens
  bool InGameView = false;                                 // shown over the board in a game, and has no card
  std::string Variant;                                     // of the experiment: chooses among these
  OrderedMap<std::string, std::vector<int>> QuantityDict;  // the progress for each star
  OrderedMap<std::string, std::vector<AchievementRewardConfig>> RewardDict;  // of each star

  const std::vector<int>& Quantity() const;
  const std::vector<AchievementRewardConfig>& Rewards() const;
};

struct AchievementConfig {
  OrderedMap<std::string, AchievementTaskConfig> TaskConfiguration;  // by task id
  OrderedMap<std::string, std::vector<std::string>> TaskList;        // achievement id to task ids

  // From {"achievements":{},"tasks":{},"rewards":{}}; throws without one of the first two.
  static AchievementConfig From(const engine::Json& data, const std::string& variant);
  // For players of another variant. Nobody works on their tasks over this board.
  AchievementConfig ForOthers(const std::string& variant) const;
  bool Knows(const std::string& variant) const;
};

// ---- A player's tasks

// Without a configuration it has no stars to win.
struct AchievementTask {
  std::string TaskId;
  int progressQuantity_ = 0;
  int rewardedTaskQuantity_ = 0;  // the progress up to which stars are claimed
  std::shared_ptr<const AchievementTaskConfig> config_;

  int GetStarsByProgress() const;      // reached
  int GetTotalStars() const;           // claimed
  int GetTargetValue(int star) const;  // that of the last one for any behind it
  bool IsClaimable() const;
  const AchievementRewardConfig& GetRewardValues() const;      // of the next star to claim
  const AchievementRewardConfig& GetPrevRewardValues() const;  // of the one claimed last
  const AchievementTaskConfig& Config() const;
  bool IsInGameProgression() const { return Config().InGameView; }
};

// How what the player has stands to a copy that has come.
enum class AchievementValidity { NONE, INCOMPATIBLE, UPDATED, NOT_UPDATED };

class Achievement {
 public:
  static constexpr int kStars = 3;  // of each task

  // From {"task id":{"progress_quantity":3,"reward":0}}.
  Achievement(const engine::Json& achievementData, std::string id);

  const std::string& Id() const { return id_; }
  // Null until an update has succeeded. One that doesn't describe all its tasks changes nothing.
  const std::shared_ptr<const AchievementConfig>& Config() const { return config_; }
  void UpdateConfig(std::shared_ptr<const AchievementConfig> config, std::vector<float> notifThresholds);

  // ---- Those that the configuration lists, in its order; without one, those that have come
  const std::vector<std::string>& TaskIds() const { return order_; }
  const AchievementTask* GetTask(const std::string& taskId) const;  // null for none
  const AchievementTask* GetTaskAt(int index) const;
  const AchievementTask* FindTask(std::string_view title) const;
  std::string GetInGameProgresionTaskId() const;
  bool HasAchievedStar(const std::string& taskId) const;  // the one of a task over the board

  // ---- Of tasks with cards
  int GetCardCount() const;
  int GetClaimableTaskCount() const;
  int GetCompletedTaskCount() const;  // all stars are claimed

  // ---- Progress. What is added waits until it is flushed. The first and the last tell which part of the next star's
  // target was crossed, one of the thresholds, or -1.
  float AddDelta(const std::string& taskId, int progress);
  void FlushDelta();
  void IncrementProgress(const std::string& taskId, int progress);  // at once
  float HasCrossedThreshold(const std::string& taskId, int newProgress) const;
  // Flushes first. More claimed stars make a copy newer, whatever its progress: only the server claims them.
  AchievementValidity GetAchievementValidity(const Achievement* received);

 private:
  template <class F>
  int CountCards(F function) const;

  std::string id_;
  OrderedMap<std::string, AchievementTask> tasks_;  // also those that the configuration doesn't list
  std::vector<std::string> order_;
  OrderedMap<std::string, int> taskDelta_;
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
