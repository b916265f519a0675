#pragma once
// The friends of the player: who they are, and who of them is online.

#include <map>
#include <string>
#include <vector>

#include "foundation/AbstractController.h"
#include "protocol/UserApiRequest.h"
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
  void AddInGameFriend(const AbstractFriend& who);
  void RemoveFriend(const std::string& pid);

  // ---- Their names and pictures, which come a little later
  void OnUserGetResponse();
  bool IsInitialized() const { return isInitilized_; }                    // they have come
  const InvitableFriend* getFriendByPid(const std::string& pid) const;    // null for others
  void UpdateStatusChanged(const std::string& pid, PlayerStatus status);  // tells when he comes
  int GetOnlineTotalFriendCount() const;
  void SendParchisiFriendRequest(const std::string& pid, ParchisiFriendRequest state,
                                 const std::string& gameInstanceId);

  // ---- On the result of a game, where others can be asked. A hint says so the first few times.
  static bool EligibleForShowAddFriend();
  static bool ShowAddFriendNudgeOnResultPopup();
  static void IncAddFriendNudgeOnResultPopup();

 private:
  void FetchFriendInfoFromServer();
  void OnFriendInfoFetched(ResponsePayload<FriendListResponse>& reply);

  std::vector<FriendInfo> networkFriends_;
  std::map<std::string, InvitableFriend> friends_;  // by player id
  bool isInitilized_ = false;
};
extern template void AbstractController<FriendController>::Make();
