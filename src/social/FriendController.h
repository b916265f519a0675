#pragma once
// The friends of the player: who they are, and who of them is online.

#include <vector>

#include "foundation/AbstractController.h"
#include "social/Friends.h"

class FriendController : public AbstractController<FriendController> {
 public:
  // Those of the social network who play, too; of them only the name and the id there are known.
  void OnFbFriendFetched(std::vector<FriendInfo> friends) { networkFriends_ = std::move(friends); }
  const std::vector<FriendInfo>& NetworkFriends() const { return networkFriends_; }
  void OnLogout() { networkFriends_.clear(); }

 private:
  std::vector<FriendInfo> networkFriends_;
};
