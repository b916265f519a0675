#pragma once
// What the app remembers from run to run: who the player is, switches, counters, marks of what was shown, schedules.
// Each row of DaruCacheTable.h is a property: MusicEnabled() reads and SetMusicEnabled(on) writes.

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Time.h"

enum class GameContextualFtueItems;
template <class T>
class StringDictionary;
using StringIntDictionary = StringDictionary<int>;

namespace DaruCache {

namespace Form {
using Bool = bool;
using Int = int;
using Int64 = std::int64_t;
using Text = std::string;
using Day = engine::DateTime;
using Moment = engine::DateTime;
using Full = engine::DateTime;
}  // namespace Form

#define SETTING(name, form, other, access, key) \
  Form::form name();                            \
  void Set##name(Form::form value);
#include "foundation/DaruCacheTable.h"

// Reads the settings into memory, once in a run: at the start of the app, or at the first use before it. Values of one
// player stay those of the player of that moment until they are set; only Live ones follow a change of player at once.
void Init();
bool Inited();

// ---- Player and device

void SaveUserInfo(std::string_view pid, int snid, std::string_view snuid, std::string_view accessToken);
std::string UserModel();  // JSON
void SaveUserModel(std::string_view userModel);

std::string Duid();  // the id of this installation, never blank
void SetDuid(std::string_view duid);
std::string GenerateDuid();
inline std::string GetImei() { return ""; }  // no device tells it
std::string Imei();                          // as Init took it
int GetAndroidAPILevel();

std::int64_t ClientVersion();
inline std::string FacebookId() { return ""; }
inline int CurrentParcheesiExperimentVariant() { return 2; }

// The given language, or the stored one for 0.
int ValidateLanguage(int lang);

// ---- Dates

// 0001-01-01 when missing. The time of day is not kept.
engine::DateTime GetDateFromCache(std::string_view key);
void SaveDateToCache(std::string_view key, const engine::DateTime& value);

// When the preferences of the app before this one were taken over; empty if they were not.
std::string EngineTimeStamp();
void UpdateEntryTimeStampForNewCache();

bool CanDeleteProfilePics();  // they are kept for a week

// ---- Lucky keys: one a day for each friend, known by the id on the social network

void buildLuckyKeyCacheDictionary();
void SetCoolDownBySnuid(std::string_view snuid, const engine::DateTime& date);  // in memory
void UpdateLuckyKeyCoolDownCache();                                             // stores what was set
engine::DateTime GetCoolDownBySnuid(std::string_view snuid);                    // 1970-01-01 when there is none
bool ContainsCoolDownInfo(std::string_view snuid);
bool CheckViralInviteCoolDownOver(std::string_view snuid);  // since midnight UTC

void StoreLuckyKeyRequestCache(const std::vector<std::string>& snuidList);
std::vector<std::string> GetLuckyKeyRequestCache();

// ---- Other lists and records

std::vector<std::string> BlockedUsers();

// Only that of the league stored last; -1 for others.
int GetLeaguesLastKnownRank(std::string_view leagueId);
void SetLeaguesLastKnownRank(std::string_view leagueId, int lastKnownRank);

// Badge numbers by task
const StringIntDictionary& GetAchievementNotifSeen();
void UpdateAchievementNotifSeen(std::string_view taskId, int badge);  // and stores them
void SetAchievementNotifSeen();                                       // stores them

// How often each hint was taught; the first reads those of the order that is to come.
void InitGameFtueCache(const std::vector<GameContextualFtueItems>& order);
int getGameContextualFtueItemTeachCount(GameContextualFtueItems item);
void setGameContextualFtueItemVisitCount(GameContextualFtueItems item, int count);

// Whether an invitation of that player and time, or a later one, was asked about before in this run.
bool HasSeenInvite(std::string_view pid, std::int64_t timeMs, bool autoAccept);

}  // namespace DaruCache
