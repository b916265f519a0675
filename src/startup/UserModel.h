#pragma once
// The state of the logged-in player on this device. What FIELDS names is kept across runs.

#include <cstdint>
#include <string>
#include <vector>

#include "config/MicroWinKillSwitchConfig.h"
#include "engine/Fields.h"
#include "foundation/Enums.h"
#include "foundation/FixedMap.h"
#include "startup/GameRecords.h"

class UserModel {
 public:
  // ---- Who he is
  std::string Pid, Name;
  int Snid = 0;             // social network, 0 for none
  std::string accessToken;  // of the user API

  // ---- Money and experience
  std::int64_t Coins = 0, Cash = 0, Xp = 0;
  int Level() const;
  std::int64_t GetMinXpForCurrentLevel() const;
  float GetLevelProgressPercent() const;  // on the way to the next one

  // ---- Games
  std::int64_t GamesPLayed = 0, GamesPlayedParcheesi = 0, GamesWon = 0, TotalEarning = 0, PawnCaptured = 0;
  tsl::ordered_map<GameType, std::int64_t> GameWonPerMode;
  StringBetConfigDictionary BetConfigs;
  int powerupHelpStart_ = 0, powerupHelpInterval_ = 0;  // in highlights of the power-up button
  void IncrementGamesPlayed(RuleType ruleType, GameType gameType);
  static std::string KeyOf(RuleType ruleType, GameType gameType);

  // ---- As the server has set it for him
  ::MicroWinKillSwitchConfig MicroWinKillSwitchConfig;
  std::vector<std::string> SFXDiceList;  // dice that have a sound of their own for the whole roll
  bool HasDiceSound(const std::string& diceId) const;
  bool chatBlocked = false;
  bool IsChatBlocked() const { return chatBlocked; }
  // Tokens of the popup that asks who wants to leave a game, by variant of its experiment; none for an unknown one.
  tsl::ordered_map<std::string, tsl::ordered_map<std::string, std::string>> leavePopUpKeys;
  std::string GetBodyTokenForLeavePopUp(int variant) const { return LeavePopUpToken(variant, "body"); }
  std::string GetPrimaryTokenForLeavePopUp(int variant) const { return LeavePopUpToken(variant, "cta_primary"); }
  std::string GetSecondaryTokenForLeavePopUp(int variant) const { return LeavePopUpToken(variant, "cta_secondary"); }

  // ---- Game servers

  // Lets him join a room, for 480 seconds.
  std::string Receipt() const;
  void SetReceipt(std::string receipt);

  std::string inviteLiveServerAddress, inviteSslServerAddress;  // of a private table; used once
  std::string globalAddress, globalSslAddress;
  tsl::ordered_map<std::string, std::string> liveServerAddresses;  // by "rule_mode_bet", -1 for any
  std::string currentLiveServerAddress;
  std::vector<std::string> CurrentLiveServerAddresses;  // candidates, in turn; empty for only the current one
  int LastServerConnectedIndex = 0;                     // among them
  std::string FallbackGS;
  std::string GetLiveServerAddress(RuleType rule, GameType mode, std::int64_t bet, bool secure) const;

  void Flush() const;  // saves him

 private:
  std::string LeavePopUpToken(int variant, const char* name) const;

  std::string receipt_;
  std::int64_t receiptTimestamp_ = 0;  // s

  FIELDS(Pid, Name, Snid, accessToken, Coins, Cash, Xp, GamesPLayed, GamesPlayedParcheesi, GamesWon, TotalEarning,
         PawnCaptured, BetConfigs, CurrentLiveServerAddresses, LastServerConnectedIndex)
};
