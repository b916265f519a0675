#pragma once
// The league in which the player plays. For a season those of his division collect coins; then the first move up, the
// last move down, and after a pause the next season begins. The router tells all of it; here is what it told last, with
// the results whose rewards still wait.

#include <deque>
#include <map>
#include <set>

#include "engine/Picture.h"
#include "foundation/AbstractController.h"
#include "foundation/ClockTimer.h"
#include "leagues/LeagueRecords.h"

class InRouterPacket;
struct LeagueChangePacket;
struct LeagueInfoPacket;
struct LeagueServiceConnectAck;
struct LeagueUpdatePacket;
struct UserGetResponseData;

// The indices are the last rank that rises and the first that falls, or 0 where none does.
LeagueZoneType ZoneOf(std::int64_t rank, int promotionIndex, int demotionIndex);

class LeagueController : public AbstractController<LeagueController> {
 public:
  engine::Event<> OnChanged;  // anything below

  // ---- The player's league, from 1 on; 0 for none
  int MyLeague() const { return myLeague_; }
  const std::string& MyLeagueId() const { return myLeagueId_; }  // of this season and division
  int LeagueEnableLevel() const { return leagueEnableLevel_; }
  bool IsLeagueEnabled() const;                               // he has that level
  bool CanAssignLeagues() const { return canJoinLeagues_; }   // he has played online
  bool WasUserInactive() const { return wasUserInactive_; }   // in the season that has ended
  bool IsInitialized() const { return isInitialized_; }       // it is known what to show
  bool PlayerPointsLoaded() const { return pointsLoaded_; }   // since his last game
  bool IsInCooldown() const { return isInCooldown_; }         // between two seasons
  std::int64_t SeasonEndTimer() const { return seasonEnd_; }  // s since 1970
  std::int64_t CoolDownExpiry() const { return cooldownEnd_; }
  std::int64_t SeasonTimeLeft() const;    // s; negative once it is over
  std::int64_t CoolDownTimeLeft() const;  // the same

  // ---- All leagues. None, 0 or an empty text for one that there isn't.
  const std::vector<LeagueDef>& GetLeagueDefs() const { return leagueConfig_.Defs; }
  const LeagueDef* GetLeagueDef(int league) const;
  const LeagueDef* GetCurrentLeagueDef() const { return GetLeagueDef(myLeague_); }
  const LeagueDef* GetNextLeagueDef() const;  // null above the top league
  std::string GetLeagueNameForLeague(int league) const;
  static engine::Sprite GetBadge(const LeagueDef& league);
  engine::Sprite GetBadge(int league) const;  // that of no league for one that there isn't
  std::int64_t GetLeagueRewardForLeagueAndRank(int league, int rank) const;
  // Of his league
  int GetPromotionIndex() const;
  int GetDemotionIndex() const;
  LeagueZoneType GetZone(std::int64_t rank) const { return ZoneOf(rank, GetPromotionIndex(), GetDemotionIndex()); }

  // ---- His division
  const LeaguePlayerInfo* GetMyPlayerInfo() const;  // null while he has no place
  // By rank; empty until the rows have come since the last connection.
  std::vector<LeaguePlayerInfo> GetSortedPlayerInfoList() const;
  void CreateDummyPlayerInfo();  // a hundred strangers in its place, to look at

  // ---- How seasons have ended, one after the other
  const LeagueResults* GetResults() const;  // the oldest that is to be shown; null for none
  void CheckAndShowLeagueAutoPopup();       // that, or the first league, once the lobby is free for it
  // The reward is the player's as soon as the answer is there, which is null when there was none.
  using RewardListener = engine::Callback<const LeagueResultResponse*>;
  void ClaimReward(const std::string& leagueId, RewardListener listener = {});

  // ---- What happens
  void OnOnlineLogin(const UserGetResponseData& user);
  // The first league counts for who stands in none yet; 0 for none.
  void SetLeagueInfo(const UserGetLeagueObject& leagueInfo, bool wasUserInactive, int firstLeagueAssigned = 0);
  void OnRouterJoin() { SendServiceConnect(); }
  void OnMessage(const InRouterPacket& packet);
  void OnGameStarted(bool countsForLeagues);
  void OnGameEnded();
  void retryAfterTimeOut();  // asks for everything anew

 protected:
  void Initialize() override;
  void OnStart() override;

 private:
  void SendServiceConnect();
  void RetryAfter(double seconds);
  void SetLeague(int league, const std::string& id, std::int64_t secondsLeft);
  void AwaitSeasonEnd(std::int64_t secondsLeft);
  void OnSeasonEnded();
  void EnterCooldown(std::int64_t seconds);
  void LeaveCooldown();

  void OnConnected(const LeagueServiceConnectAck& ack);
  void OnDivision(const LeagueInfoPacket& info);
  void OnPoints(const LeagueUpdatePacket& update);
  void OnLeagueChange(const LeagueChangePacket& change);

  void HandleResults(const LeagueResults& results);
  void ClearResults(const std::string& leagueId);
  void ShowAutoPopup();
  void Changed() { OnChanged.Raise(); }

  LeagueConfig leagueConfig_;
  int myLeague_ = 0;
  std::string myLeagueId_;
  int leagueEnableLevel_ = 0;
  bool canJoinLeagues_ = false, wasUserInactive_ = false;
  bool isInitialized_ = false, isInfoReceived_ = false, pointsLoaded_ = false, isInCooldown_ = false;
  std::int64_t seasonEnd_ = 0, cooldownEnd_ = 0;  // s since 1970
  std::int64_t cooldownLength_ = 0;               // s
  ClockTimer seasonTimer_, cooldownTimer_;

  std::map<std::string, LeaguePlayerInfo, std::less<>> division_;  // by pid, which is the order of points
  std::int64_t maxInfoUpdated_ = 0;

  std::deque<LeagueResults> results_;
  std::set<std::string, std::less<>> settled_;  // ids of leagues whose results are done with
  std::string claimed_;                         // that of the one whose reward is being asked for
  bool isRefused_ = false;                      // by the server, so none comes again in this visit to the lobby
};
extern template void AbstractController<LeagueController>::Make();

constexpr int kTopLeague = 6;  // the last one that has a badge
inline LeagueController& Leagues() { return LeagueController::Instance(); }
