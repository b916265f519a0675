#include "inventory/InventoryRecords.h"

#include "foundation/KeyTables.h"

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
  using enum InventoryCardType;
  static constexpr InventoryCardType types[] = {DICE, FRAME, EMOJIPACK, EMOJIPACK, BOARD};
  const auto place = WordIndex(kind, {"dice", "frame", "emojiPack", "emoji", "board"});
  return place ? types[*place] : NONE;
}
