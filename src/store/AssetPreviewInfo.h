#pragma once
#include <cstdint>
#include <string>

#include "engine/Picture.h"
#include "foundation/Enums.h"

// The contents of a preview: an item, or an amount with a picture.
struct AssetPreviewInfo {
  engine::Sprite assetSprite;
  std::string assetId;  // of the item, not of its pack
  InventoryCardType itemTypes = InventoryCardType::NONE;
  std::string packageId;
  std::int64_t coins = 0, cash = 0;
  std::string nameInGold, xpAmt, voicePackAmt, chestQueue, fragmentAmt;
  std::string descriptionToken;  // of an amount

  // The name in telemetry.
  static const char* NameOf(InventoryCardType type) {
    static constexpr const char* names[] = {"NONE", "DICE", "FRAME", "EMOJIPACK", "EMOJI", "BOARD"};
    return names[static_cast<int>(type)];
  }
};
