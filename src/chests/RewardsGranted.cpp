#include "chests/RewardsGranted.h"

#include "foundation/KeyTables.h"

using engine::Json;

namespace {

// One purchase for each id of {"assetId":["5","9"]}.
std::vector<AssetPurchaseResponse> ReadAssets(const Json& asset, std::string_view prefix = "") {
  std::vector<AssetPurchaseResponse> all;
  std::vector<std::string> ids;
  ReadFitting(asset.At({"assetId"}), ids);
  for (const std::string& id : ids) {
    AssetPurchaseResponse& one = all.emplace_back();
    one.Deserialize(asset);
    one.assetId = fmt::format("{}{}", prefix, id);
  }
  return all;
}

// {"RARE":{"dice_12":3}}
FragmentProgress ReadFragments(const Json& data) {
  FragmentProgress all;
  for (std::string_view rarity : {"COMMON", "RARE", "EPIC"}) {
    OrderedMap<std::string, int> amounts;
    ReadFitting(data.At({rarity}), amounts);
    for (const auto& [key, amount] : amounts) {
      const std::size_t line = key.find('_');
      if (line == key.npos) continue;
      int& sum = all[key.substr(0, line)][key.substr(line + 1)];
      sum = Utils::Sum(sum, amount);
    }
  }
  return all;
}

}  // namespace

void RewardsGranted::Deserialize(const Json& data) {
  std::vector<Json> chests, items;
  ReadFitting(data, {{"cash", cash}, {"coins", coins}, {"xp", xp}, {"chests", chests}, {"items", items}});
  for (const Json& chest : chests) ReadFitting(chest.At({"rewards"}), ChestRewards.emplace_back());
  if (data.Has("perk") && data["perk"].Int() == 0) nameInGold = true;
  ReadFitting(data.At({"voicePacks", "voice_pack"}), voiceChatBalance);

  for (const Json& item : items) {
    const std::string kind = item.At({"item"}).Text();
    auto* list = kind == "dice" ? &dice : kind == "board" ? &board : kind == "frame" ? &frames : nullptr;
    if (list) ReadFitting(item[kind], list->emplace_back());
  }
  if (const Json assets = data["assets"]; assets.IsObject() && assets.Size() > 0) {
    dice = ReadAssets(assets["dice"]);
    board = ReadAssets(assets["board"]);
    frames = ReadAssets(assets["frame"]);
    emoji = ReadAssets(assets["emojiPack"], "emoji_pack_");
  }
  if (data.Has("fragments")) fragmentsGranted = ReadFragments(data["fragments"]);
}

std::vector<ChestReward> RewardsGranted::getChestRewardList() const {
  std::vector<ChestReward> all;
  for (const RewardChestResponse& one : ChestRewards) all.push_back({one.chest, one.rewards});
  return all;
}
