#pragma once
// The names that features, leagues and modes have in tokens, pictures and reports.

#include <string>
#include <string_view>

#include "foundation/Enums.h"

namespace Utils {

// "QUICK_MESSAGE_5" to 5; 0 for any other text.
int getTextId(std::string_view token);
const char* getStringForFeature(PawnmereFeature feature);
// Of the language tables; an unknown league keeps its name.
std::string getTokenFromLeagueName(std::string_view league);
// Empty for a league that there is not.
std::string GetLeagueImageForLeague(int leagueNumber);
// "rush_1v1"
std::string GetGameTypeStr(RuleType ruleType, GameType gameType);
// Of the store's items: paid with the game's own money.
bool IsInGameCurrencyPurchase(std::string_view purchaseType);
// Configurations tell here which dice and frames have no bundle on this device. Players are not bothered with it.
inline void ShowErrorIfBundleNotExists(std::string_view bundleName, std::string_view type, std::string_view id) {}

}  // namespace Utils

namespace GameHelper {

// "parcheesi_2v2"
std::string GetModeName(RuleType ruleType, GameType gameType);
// "PARCHISI_RUSH"
std::string GetRuleTypeName(RuleType ruleType);
// "TYPE_2v2"; empty for a game type that there is not.
std::string GetGameTypeName(GameType gameType);

}  // namespace GameHelper
