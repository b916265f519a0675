#pragma once
// Dice land: each season has six faces, and each of them wants some dice and frames. The server counts what is done;
// here is what it has told, and how the season looks.

#include <optional>

#include "config/ExperimentController.h"
#include "config/ThemeRecords.h"
#include "engine/Routine.h"
#include "foundation/AbstractController.h"
#include "minigames/DiceLandRecords.h"

struct RewardChestResponse;
template <class T>
struct ResponsePayload;

class DiceLandController : public AbstractController<DiceLandController> {
 public:
  // ---- Who takes part
  bool IsEligibleForDiceLand() const { return Variant(ExperimentNames::PARCHISI_DICE_LAND_M2) > 1; }
  bool IsLevelEligible() const;
  bool CanShowDiceLandButton() const { return IsEligibleForDiceLand(); }
  bool CanShowFtue() const { return IsEligibleForDiceLand() && IsLevelEligible(); }
  bool CanShowDiceLandPopup() const { return diceLandAssetConfig && IsEligibleForDiceLand(); }

  // ---- The season
  void OnUserLoad(const std::optional<DiceLandData>& data);
  std::optional<DiceLandData> diceLandData;
  std::string CurrentLevelBundleName() const { return diceLandData ? diceLandData->currentTheme.assetBundleName : ""; }
  std::string NextLevelBundleName() const { return diceLandData ? diceLandData->nextTheme.assetBundleName : ""; }
  std::optional<DiceLandAssetConfig> diceLandAssetConfig;      // its looks; none while they are on their way
  std::optional<DiceLandAssetConfig> DiceLandAssetConfigNext;  // of the season after it, if they have come already
  engine::Routine LoadThemeAssets();                           // brings them, or gives up after some time

  // ---- How far he is
  void UpdateDiceLandProgress(const std::optional<DiceLandProgress>& progress);  // of any reply that tells it
  DiceLandProgress Progress() const { return diceLandData ? diceLandData->progress : DiceLandProgress(); }
  engine::Event<> OnProgress;
  float GetDiceLandOverallProgressRatio() const;    // of all that the faces want
  std::optional<Collectible> CollectibleCompleted;  // that the island has still to show

  // ---- What the faces want. They count from 0; -1 for none.
  int GetDiceLandMilestoneNumber(const Collectible& asset) const;
  bool IsAssetInCurrentMilestone(const Collectible& asset) const;
  bool IsAssetPartOfCurrentLevel(const Collectible& asset) const { return GetDiceLandMilestoneNumber(asset) >= 0; }
  void OnCollectibleCollected(const Collectible& asset);  // other than out of a chest, which tells the progress

  // ---- The dice of a season that is done
  bool IsRewardWaiting() const { return Progress().levelRewardCollected < Progress().levelsCompleted; }
  void ClaimDiceLandReward();
  bool IsClaiming() const { return isClaiming_; }
  engine::Event<> OnClaimed;  // or refused

  // ---- The first visit
  void CollectDiceLandFreeReward();

  void Reset() override;

 protected:
  void Initialize() override;

 private:
  void OnAssetBundleLoaded(const std::string& type, const std::string& bundleName);
  void OnDiceLandRewardCollect(ResponsePayload<DiceLandRewardCollectResponse>& reply);
  void OnDiceLandFreeRewardCollect(ResponsePayload<RewardChestResponse>& reply);
  void LeadToIsland();

  bool isClaiming_ = false, isOpeningChest_ = false;  // until the server has answered
};
extern template void AbstractController<DiceLandController>::Make();
inline DiceLandController& Land() { return DiceLandController::Instance(); }
