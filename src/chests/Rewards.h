#pragma once
// One reward, and a chest with what is in it.

#include <string>
#include <vector>

#include "chests/Chest.h"
#include "inventory/InventoryRecords.h"

struct Rewards {
  int coins = 0, cash = 0, xp = 0, vorlPassTickets = 0;
  std::string chestReward;  // the type of a chest; empty for none
  std::vector<Rewards> extraRewards;
  FragmentProgress fragments;

  void Deserialize(const engine::Json& data);
};

struct ChestReward {
  ::Chest Chest;
  ::Rewards Rewards;
};
