#pragma once
// The achievements of the player: what the servers tell of them, what the app counts by itself, and his claims.

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "achievements/Achievement.h"
#include "foundation/AbstractController.h"

struct AchievementRewardAPIResponse;
struct RewardChestResponse;
template <class T>
struct ResponsePayload;

class AchievementController : public AbstractController<AchievementController> {
 public:
  bool IsAchievementRunning() const;
  // The player's; null while there is none. Holds until the next answer.
  const Achievement* AchievementData() const { return achievement_ ? &*achievement_ : nullptr; }
  int GetClaimableTaskCount() const;  // with cards
  // What another player's are read with; null while they are not running. An unknown variant reads as the own one.
  std::shared_ptr<const AchievementConfig> ConfigFor(int variant);

  // ---- What the servers tell. None changes nothing.
  void SetAchievementData(const std::optional<Achievement>& achievement, std::vector<float> notifThresholds);
  void SetAchievementData(const std::optional<Achievement>& achievement);
  void UpdateAchievementData(const std::optional<Achievement>& achievement);  // only if it is ahead
  engine::Event<> OnAchievementsChanged;

  // ---- Progress of which the app learns first. It is told once it crosses a threshold.
  void AddProgress(const std::string& taskId, int progress);
  void Advance(std::string_view title);  // by one: "DICE_HUNTER", "WALL_FRAMES"
  void OnLeagueReached(int league);

  // ---- Claims, one at a time
  void ClaimReward(const std::string& taskId);
  bool IsClaiming() const { return !claimed_.empty(); }  // the answer is on its way
  // The task, and whether its star is his now. Whoever takes the reward shows it to him; else he has it at once.
  engine::Event<const std::string&, bool> OnClaimAnswered;
  AchievementRewardConfig TakeReward() { return std::exchange(reward_, {}); }
  static void ShowReward(const AchievementRewardConfig& reward);

  // ---- Stars that wait are told once for each visit to the lobby
  void CheckForFtueNotifInLobby();

 protected:
  void Initialize() override;

 private:
  void OnConfigLoaded(const engine::Json& config);
  void UpdateConfigAndAchivement();
  void CheckForFtueNotif();
  void CompareAndNotify(const Achievement& before) const;
  void FetchAchievementData();
  void OnAchievementRewardResponse(ResponsePayload<AchievementRewardAPIResponse>& reply);
  void TakeClaim(const std::string& taskId, const AchievementRewardAPIResponse& reply);
  static void ShowChest(const RewardChestResponse& granted);

  std::optional<Achievement> achievement_;
  std::vector<float> notifThresholds_;
  std::shared_ptr<const AchievementConfig> config_;
  std::map<int, std::shared_ptr<const AchievementConfig>> configsOfOthers_;  // by variant
  std::set<std::string> taskProgressNotif_;                                  // tasks whose star is still to be told
  std::string claimed_;                                                      // the task
  AchievementRewardConfig reward_;
};
extern template void AbstractController<AchievementController>::Make();
