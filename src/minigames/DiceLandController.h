#pragma once
// Dice land.

#include <optional>

#include "foundation/AbstractController.h"
#include "foundation/Questions.h"
#include "minigames/DiceLandRecords.h"

class DiceLandController : public AbstractController<DiceLandController> {
 public:
  std::optional<DiceLandData> diceLandData;
  void UpdateDiceLandProgress(const std::optional<DiceLandProgress>& progress);  // of any reply that tells it
  bool IsEligibleForDiceLand() const { return Ask().variant("pawnmere_collectible_progression_p2") > 1; }
  bool CanShowDiceLandButton() const { return IsEligibleForDiceLand(); }
  bool IsLevelEligible() const;
  bool IsAssetInCurrentMilestone(const Collectible& asset) const;  // it wants that
  DiceLandProgress Progress() const { return diceLandData ? diceLandData->progress : DiceLandProgress(); }
};
extern template void AbstractController<DiceLandController>::Make();
