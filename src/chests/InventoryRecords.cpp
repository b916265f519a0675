#include "chests/InventoryRecords.h"

#include "foundation/FixedMap.h"

InventoryAssets ParseInventoryAssets(const engine::Json& node) {
  InventoryAssets all;
  if (!node.IsObject()) return all;
  for (const auto& [kind, owned] : node.Members()) {
    std::vector<std::string>& ids = all[std::string(kind)];
    if (!owned.IsObject()) continue;
    for (const auto& [id, value] : owned.Members()) ids.emplace_back(id);
  }
  return all;
}

InventoryCardType CardTypeOf(std::string_view kind) {
  static constexpr FixedMap<std::string_view, InventoryCardType, 5> types{{{{"dice", InventoryCardType::DICE},
                                                                            {"frame", InventoryCardType::FRAME},
                                                                            {"emojiPack", InventoryCardType::EMOJIPACK},
                                                                            {"emoji", InventoryCardType::EMOJIPACK},
                                                                            {"board", InventoryCardType::BOARD}}}};
  return types.Get(kind, InventoryCardType::NONE);
}
