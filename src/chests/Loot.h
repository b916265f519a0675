#pragma once
// What lies in a chest, card by card.

#include <span>
#include <string>
#include <vector>

#include "chests/Rewards.h"
#include "foundation/Enums.h"
#include "player/UserModel.h"

struct Loot {
  std::string key;  // "coins", "cash", "xp", "vorlPassTickets", or the pack whose fragments they are
  int count = 0;

  bool IsFragment() const { return Type() != InventoryCardType::NONE; }
  InventoryCardType Type() const;  // of what the fragments make
  std::string TypeString() const;

  bool operator==(const Loot&) const = default;
};

std::vector<Loot> LootOf(const Rewards& rewards);
Balance MoneyIn(std::span<const Loot> loot);
inline Balance MoneyIn(const Rewards& rewards) { return MoneyIn(LootOf(rewards)); }

// The server has granted it, and cards show it one by one. Until it is collected, the player doesn't have it yet.
void ShowLater(const Rewards& rewards);
void DontShowLater(const Rewards& rewards);  // since someone else does
void Collect(const Loot& loot);              // it joins what the player has
