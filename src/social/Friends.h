#pragma once
// The friends of a player: those of his social network who play, too, and those whom he has met in a game.

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/Json.h"
#include "foundation/Enums.h"

enum class FriendTypeEnum { FbFriend, InGameFriend };

struct AbstractFriend {
  std::string Pid;  // empty for one whom the server doesn't know yet
  std::string Name;
  int Snid = 0;       // 1 for one with an id in the social network
  std::string Snuid;  // that id
  std::string PicUrl;
  int SnAvatarId = -1;
};

struct InvitableFriend : AbstractFriend {
  std::int64_t Coins = 0, Cash = 0, Xp = 0;
  FriendTypeEnum FriendType = FriendTypeEnum::FbFriend;
  PlayerStatus OnlineStatus = PlayerStatus::STATUS_OFFLINE;

  InvitableFriend() = default;
  InvitableFriend(std::string pid, std::string snuid, std::string name, std::int64_t coins, FriendTypeEnum friendType,
                  int snAvatarId);

  std::string GetUserId() const { return Snuid.empty() ? "pid:" + Pid : Snuid; }  // as requests name him
};

// All friends of one player. Lists of player ids say who is one, and of which kind; what else is known of each comes a
// little later. One with an id in the social network is found by that, the others by their player ids.
class Friends {
 public:
  // ---- Who is a friend
  void AddFbFriendPid(const std::string& pid) { AddTo(fbFriendPids_, pid); }
  void AddInGameFriendPid(const std::string& pid) { AddTo(inGameFriendPids_, pid); }
  void RemoveFriendByPid(const std::string& pid);
  bool IsFbFriendForPid(const std::string& pid) const { return IsIn(fbFriendPids_, pid); }
  bool IsInGameFriendForPid(const std::string& pid) const { return IsIn(inGameFriendPids_, pid); }
  const std::vector<std::string>& getAllFBFriendPidList() const { return fbFriendPids_; }
  const std::vector<std::string>& getAllInGameFriendPidList() const { return inGameFriendPids_; }
  std::vector<std::string> AllPids() const;  // some are of both kinds
  int GetTotalFriendsCount() const { return static_cast<int>(AllPids().size()); }

  // ---- What is known of them; null for nobody
  void AddFriend(InvitableFriend who);  // in the place of what was known
  const InvitableFriend* getFriendByPid(const std::string& pid) const;
  const InvitableFriend* getFriendBySnuid(const std::string& snuid) const;
  std::vector<const InvitableFriend*> getAllFbFriends() const { return Known(fbFriendPids_); }
  std::vector<const InvitableFriend*> getAllInGameFriends() const { return Known(inGameFriendPids_); }

  // ---- Who of them is there
  void UpdateStatus(const std::string& pid, PlayerStatus status);
  PlayerStatus GetPlayerStatus(const std::string& pid) const;  // offline for others
  int GetOnlineGameFriendCount() const { return Online(inGameFriendPids_); }
  int GetOnlineFbFriendCount() const { return Online(fbFriendPids_); }
  int GetOnlineTotalFriendCount() const { return Online(AllPids()); }

 private:
  static void AddTo(std::vector<std::string>& list, const std::string& pid);
  static bool IsIn(const std::vector<std::string>& list, const std::string& pid);
  std::vector<const InvitableFriend*> Known(const std::vector<std::string>& pids) const;
  int Online(const std::vector<std::string>& pids) const;

  std::vector<std::string> fbFriendPids_, inGameFriendPids_;  // in the order of adding
  std::map<std::string, std::string> pidToSnuidMapping_;
  std::map<std::string, InvitableFriend> snuidToFriendDictionary_, pidToInGameFriendDictionary_;
};

// ---- Replies, under the names of the fields

struct FriendInfo {
  std::string pid, first_name, id;  // the last one of the social network
  std::int64_t coins = 0;
  int snAvatarId = 0;

  FIELDS(pid, first_name, id, coins, snAvatarId)
};

struct FriendListResponse {
  struct List {
    std::vector<FriendInfo> data;

    FIELDS(data)
  } inAppFriend;

  const std::vector<FriendInfo>& GetFriendData() const { return inAppFriend.data; }

  FIELDS(inAppFriend)
};

// No request asks for it yet.
struct AllFriendListResponse {
  FriendListResponse::List appFriends, invitableFriends;

  FIELDS(appFriends, invitableFriends)
};
