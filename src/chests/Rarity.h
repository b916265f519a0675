#pragma once
// How rare a thing is, and the colour in which that is written.

#include <string_view>

#include "engine/Math.h"
#include "foundation/KeyTables.h"

struct Rarity {
  const char* name;  // in the names of pictures
  const char* token;
  engine::Color words;

  // As purchase information tells it; null for any other word.
  static const Rarity* Find(std::string_view word) {
    static constexpr Rarity all[] = {
        {"common", "CHEST_COMMON_TEXT_TOKEN", engine::Color::Bytes(0x45, 0x5F, 0x7D)},
        {"rare", "CHEST_RARE_TEXT_TOKEN", engine::Color::Bytes(0x5F, 0x22, 0x8E)},
        {"epic", "CHEST_EPIC_TEXT_TOKEN", engine::Color::Bytes(0x9A, 0x3C, 0x0A)}};
    const auto place = WordIndex(word, {"COMMON", "RARE", "EPIC"});
    return place ? &all[*place] : nullptr;
  }
};
