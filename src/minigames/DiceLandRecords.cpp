#include "minigames/DiceLandRecords.h"

#include "foundation/KeyTables.h"

using engine::Json;

void DiceLandProgress::Deserialize(const Json& data) {
  ReadFitting(data, {{"currentLevel", currentLevel},
                     {"currentMilestone", currentMilestone},
                     {"levelsCompleted", levelsCompleted},
                     {"levelRewardCollected", levelRewardCollected}});
}

void Collectible::Deserialize(const Json& data) {
  assetId = data["assetId"].Text();
  assetType = CardTypeOf(data["assetType"].Text());
}

void DiceLandData::Reward::Deserialize(const Json& data) {
  ReadFitting(data, {{"assetId", assetId}, {"assetType", assetType}, {"packId", packId}});
}

void DiceLandData::Deserialize(const Json& data) {
  ReadFitting(data, {{"progress", progress},
                     {"collectibleRequirements", collectibleRequirements},
                     {"currentTheme", currentTheme},
                     {"nextTheme", nextTheme},
                     {"reward", reward},
                     {"freeRewardCollected", freeRewardCollected},
                     {"minLevel", minLevel}});
}

void DiceLandRewardCollectResponse::Deserialize(const Json& data) {
  ReadFitting(data, {{"diceLandProgress", diceLandProgress}});
  if (data.Has("questInventory")) questInventory = ParseInventoryAssets(data["questInventory"]);
}
