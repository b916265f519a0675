#pragma once
// The rule types as they ship.

#include "engine/Assets.h"
#include "engine/Json.h"
#include "rules/GameConfigurations.h"

inline const GameRule& Rule(RuleType type) {
  static const GameRulesConfiguration all = [] {
    GameRulesConfiguration read;
    engine::FromJson(read, engine::Assets::Read("configurations/GameRulesConfiguration.json").value());
    return read;
  }();
  return *all.Find(type);
}

inline constexpr RuleType kRuleTypes[] = {RuleType::CLASSIC, RuleType::RUSH, RuleType::PARCHEESI,
                                          RuleType::PARCHISI_RUSH, RuleType::PARCHISI_SPANISH};
