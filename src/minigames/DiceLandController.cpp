#include "minigames/DiceLandController.h"

#include "player/UserController.h"

template void AbstractController<DiceLandController>::Make();

void DiceLandController::UpdateDiceLandProgress(const std::optional<DiceLandProgress>& progress) {
  if (progress && diceLandData) diceLandData->progress = *progress;
}

bool DiceLandController::IsLevelEligible() const { return diceLandData && TheUser().Level() >= diceLandData->minLevel; }

bool DiceLandController::IsAssetInCurrentMilestone(const Collectible& asset) const {
  const int milestone = Progress().currentMilestone;  // from 1 on
  if (milestone < 1 || milestone > std::ssize(diceLandData->collectibleRequirements)) return false;
  const auto& wanted = diceLandData->collectibleRequirements[static_cast<std::size_t>(milestone - 1)];
  return std::ranges::find(wanted, asset) != wanted.end();
}
