#include "foundation/Names.h"

#include "engine/Unicode.h"
#include "foundation/Constants.h"

namespace Utils {

int getTextId(std::string_view token) {
  const auto& all = Constants::PresetChatText;
  const auto found = std::find(all.begin(), all.end(), token);
  return found == all.end() ? 0 : static_cast<int>(found - all.begin()) + 1;
}

const char* getStringForFeature(PawnmereFeature feature) {
  static constexpr const char* names[] = {"achievement", "dailyBonus", "dailyChallenge", "diceJackpot",   "events",
                                          "fbLike",      "friends",    "inventory",      "inviteFriends", "leagues",
                                          "lobbyChest",  "miniEvent",  "piggyBank",      "store"};
  const int number = static_cast<int>(feature);
  return number >= 1 && number <= static_cast<int>(std::size(names)) ? names[number - 1] : "case_not_define_utils";
}

std::string getTokenFromLeagueName(std::string_view league) {
  for (const char* known : {"BRONZE", "SILVER", "GOLD", "MASTER", "EPIC", "LEGEND"})
    if (engine::Unicode::Upper(league) == known) return fmt::format("LEAGUES_{}_TOKEN", known);
  return std::string(league);
}

std::string GetLeagueImageForLeague(int leagueNumber) {
  static constexpr const char* metals[] = {"copper", "copper", "silver", "gold", "platinum", "ruby", "diamond"};
  if (leagueNumber < 0 || leagueNumber >= static_cast<int>(std::size(metals))) return "";
  return fmt::format("leagues_{}_badge_big.png", metals[leagueNumber]);
}

std::string GetGameTypeStr(RuleType ruleType, GameType gameType) {
  std::string text = ruleType == RuleType::PARCHISI_RUSH      ? "rush"
                     : ruleType == RuleType::PARCHISI_SPANISH ? "spanish"
                                                              : "classic";
  if (gameType == GameType::TYPE_1v1) text += "_1v1";
  if (gameType == GameType::TYPE_4p) text += "_4p";
  return text;
}

bool IsInGameCurrencyPurchase(std::string_view purchaseType) {
  return purchaseType == CURRENCY_TYPE::CASH || purchaseType == CURRENCY_TYPE::COINS;
}

}  // namespace Utils

std::string GameHelper::GetModeName(RuleType ruleType, GameType gameType) {
  static constexpr const char* names[] = {"none",  "classic",   "master",        "dash",
                                          "score", "death",     "ctf",           "small",
                                          "rush",  "parcheesi", "parchisi_rush", "parchisi_spanish"};
  const int number = static_cast<int>(ruleType);
  const bool isNamed = number >= 0 && number < static_cast<int>(std::size(names));
  return (isNamed ? names[number] : fmt::format("{}", number)) + (gameType == GameType::TYPE_2v2 ? "_2v2" : "");
}

std::string GameHelper::GetRuleTypeName(RuleType ruleType) {
  std::string name = GetModeName(ruleType, GameType::NONE);
  for (char& letter : name) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
  return name;
}

std::string GameHelper::GetGameTypeName(GameType gameType) {
  static constexpr const char* kNames[] = {"NONE", "TYPE_1v1", "TYPE_2v2", "TYPE_4p", "TYPE_PRIVATE"};
  const auto number = static_cast<std::size_t>(gameType);
  return number < std::size(kNames) ? kNames[number] : "";
}
