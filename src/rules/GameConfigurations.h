#pragma once
// The configurations of games that ship with the app: rules, modes and power-ups.

#include <string>
#include <vector>

#include "rules/GameRule.h"

struct GameRulesConfiguration {
  std::vector<GameRule> RulesList;

  // Null for a rule type without a record.
  const GameRule* Find(RuleType rule) const;

  FIELDS(RulesList)
};

struct GameModeInfo {
  GameType type = GameType::NONE;
  int MinPlayers = 0;

  FIELDS(type, MinPlayers)
};

struct GameTypeConfiguration {
  std::vector<GameModeInfo> ModeList;

  const GameModeInfo* Find(GameType type) const;

  FIELDS(ModeList)
};

struct PowerupConfig {
  std::string PowerupId;
  std::vector<int> DiceValues;  // that it offers
  int Order = 0;                // place of its button, from 1

  FIELDS(PowerupId, DiceValues, Order)
};

struct PowerupsConfiguration {
  std::vector<PowerupConfig> PowerupList;

  const PowerupConfig* Find(std::string_view powerupId) const;

  FIELDS(PowerupList)
};
