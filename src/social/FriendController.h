#pragma once
// The friends of the player: who they are, and who of them is online.

#include <string>
#include <vector>

#include "foundation/AbstractController.h"
#include "social/Friends.h"

class FriendController : public AbstractController<FriendController> {
 public:
  // Those of the social network who play, too; of them only the name and the id there are known.
  void OnFbFriendFetched(std::vector<FriendInfo> friends) { networkFriends_ = std::move(friends); }
  const std::vector<FriendInfo>& NetworkFriends() const { return networkFriends_; }
  void OnLogout() { networkFriends_.clear(); }

  // ---- As the player's document lists them, by their player ids
  bool IsFbFriend(const std::string& pid) const;
  bool IsInGameFriend(const std::string& pid) const;
  void AddInGameFriend(const std::string& pid, const std::string& snuid);
  void RemoveFriend(const std::string& pid);

 private:
  std::vector<FriendInfo> networkFriends_;
};
