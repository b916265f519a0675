#pragma once
// The friends of a player: those of his social network who play, too, and those whom he has met in a game.

#include <cstdint>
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
