#include "rules/GameRule.h"

#include "rules/GameConfigurations.h"

namespace {

bool Has(const std::vector<int>& list, int number) { return std::find(list.begin(), list.end(), number) != list.end(); }

bool Has(const std::vector<IntListWrapper>& lists, const std::vector<int>& numbers) {
  return std::any_of(lists.begin(), lists.end(), [&](const IntListWrapper& one) { return one.myList == numbers; });
}

template <class T, class Key>
const T* FindBy(Key T::* key, const std::vector<T>& list, const auto& value) {
  auto found = std::find_if(list.begin(), list.end(), [&](const T& one) { return one.*key == value; });
  return found == list.end() ? nullptr : &*found;
}

}  // namespace

bool GameRule::IsNumberEligibleToActivatePawn(int number) const { return Has(StartingDice, number); }

bool GameRule::IsNumberEligibleToActivatePawn(const std::vector<int>& numbers) const {
  return std::any_of(numbers.begin(), numbers.end(), [&](int one) { return Has(StartingDice, one); }) ||
         IsDiceSeqEligibleToActivatePawn(numbers);
}

bool GameRule::IsDiceSeqEligibleToActivatePawn(const std::vector<int>& numbers) const {
  return !numbers.empty() && Has(StartingDiceCombo, numbers);
}

std::vector<std::size_t> GameRule::ExtractPossibleMovesToActivatepawn(
    const std::vector<LocalMoveObject>& diceRolls) const {
  std::vector<std::size_t> places;
  for (std::size_t i = 0; i < diceRolls.size(); ++i)
    if (diceRolls[i].Available && IsNumberEligibleToActivatePawn(diceRolls[i].MoveCount)) places.push_back(i);
  if (!IsParchisiMode(rule)) return places;
  for (std::size_t i = 0; i + 1 < diceRolls.size(); ++i) {
    if (!diceRolls[i].Available) continue;
    if (!IsDiceSeqEligibleToActivatePawn({diceRolls[i].MoveCount, diceRolls[i + 1].MoveCount})) continue;
    for (std::size_t all = 0; all < diceRolls.size(); ++all) places.push_back(all);
  }
  return places;
}

bool GameRule::ShouldGetOneMoreRoll(int number1, int number2) const {
  if (number2 < 1) return Has(DoubleDice, number1);
  return std::any_of(DoubleDiceArr.begin(), DoubleDiceArr.end(), [&](const IntListWrapper& pair) {
    return pair.myList.size() == 2 && pair.myList[0] == number1 && pair.myList[1] == number2;
  });
}

bool GameRule::ShouldGetOneMoreRoll(const std::vector<int>& rolls) const {
  return !rolls.empty() && ShouldGetOneMoreRoll(rolls[0], rolls.size() == 2 ? rolls[1] : 0);
}

const GameRule* GameRulesConfiguration::Find(RuleType rule) const { return FindBy(&GameRule::rule, RulesList, rule); }

const GameModeInfo* GameTypeConfiguration::Find(GameType type) const {
  return FindBy(&GameModeInfo::type, ModeList, type);
}

const PowerupConfig* PowerupsConfiguration::Find(std::string_view powerupId) const {
  return FindBy(&PowerupConfig::PowerupId, PowerupList, powerupId);
}

DaruRuleConfiguration DaruRuleConfiguration::Of(RuleType rule) {
  static constexpr FixedMap<RuleType, DaruRuleConfiguration, 5> kQuadrants{{{{RuleType::CLASSIC, {6, 1}},
                                                                             {RuleType::RUSH, {4, 1}},
                                                                             {RuleType::PARCHEESI, {8, 4}},
                                                                             {RuleType::PARCHISI_RUSH, {6, 3}},
                                                                             {RuleType::PARCHISI_SPANISH, {8, 4}}}}};
  const DaruRuleConfiguration* known = kQuadrants.Find(rule);
  return known ? *known : DaruRuleConfiguration{};
}
