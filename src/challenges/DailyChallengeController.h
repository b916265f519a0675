#pragma once
// Today's tasks: the server chooses and counts them, and this holds the last copy that it has told.

#include "challenges/DailyChallengeData.h"
#include "challenges/TaskProgress.h"
#include "foundation/AbstractController.h"

class DailyChallengeController : public AbstractController<DailyChallengeController> {
 public:
  // ---- What there is
  bool IsFeatureEligible() const;
  int unlockLevel = 4;  // of the player
  const DailyChallengeData& Data() const { return data_; }

  // ---- What the server tells
  void OnDailyChallengeResponse(DailyChallengeData data);
  void OnTaskProgressionReceived(const std::vector<DailyChallengeProgression>& progression);

  // ---- For the lobby's button
  int RewardsAvailableToCollect() const;
  bool ShownNewTaskNotifForToday() const;  // there are new ones that he hasn't seen

 private:
  void UpdateTaskProgress(const DailyChallengeProgression& progress);

  DailyChallengeData data_;
};
extern template void AbstractController<DailyChallengeController>::Make();
