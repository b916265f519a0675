#include "chests/Loot.h"

#include "inventory/InventoryController.h"
#include "pass/VorlPassController.h"
#include "player/UserController.h"

std::string Loot::TypeString() const { return key.substr(0, key.find('_')); }
InventoryCardType Loot::Type() const { return CardTypeOf(TypeString()); }

std::vector<Loot> LootOf(const Rewards& rewards) {
  std::vector<Loot> all;
  auto add = [&](const char* key, int count) {
    if (count <= 0) return;
    auto same = std::ranges::find(all, key, &Loot::key);
    if (same == all.end())
      all.push_back({key, count});
    else
      same->count = Utils::Sum(same->count, count);
  };
  add("coins", rewards.coins);
  add("cash", rewards.cash);
  for (const Rewards& extra : rewards.extraRewards) {
    add("coins", extra.coins);
    add("cash", extra.cash);
    add("xp", extra.xp);
    add("vorlPassTickets", extra.vorlPassTickets);
  }
  for (const auto& [type, amounts] : rewards.fragments)
    for (const auto& [assetId, count] : amounts)
      all.push_back({InventoryController::FragmentPackOf(type, assetId), count});
  return all;
}

Balance MoneyIn(std::span<const Loot> loot) {
  Balance all;
  for (const Loot& one : loot) {
    if (one.key == "coins") all.coins += one.count;
    if (one.key == "cash") all.cash += one.count;
    if (one.key == "xp") all.xp += one.count;
  }
  return all;
}

void ShowLater(const Rewards& rewards) {
  UserController::Instance().ShowLater(MoneyIn(rewards));
  InventoryController::Instance().ShowLater(rewards.fragments);
}

void DontShowLater(const Rewards& rewards) {
  UserController::Instance().ShowLater(-MoneyIn(rewards));
  InventoryController::Instance().DontShowLater(rewards.fragments);
}

void Collect(const Loot& loot) {
  if (loot.IsFragment()) {
    InventoryController::Instance().IncreaseFragmentsProgress(loot.key, loot.TypeString(), loot.count);
  } else if (loot.key == "vorlPassTickets") {
    VorlPassController::Instance().RefreshVorlPassData();
  } else {
    UserController::Instance().Show(MoneyIn({&loot, 1}));
  }
}
