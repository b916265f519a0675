#pragma once
// Keeps the player's friends (UserModel::MyFriends) as the server tells of them: who they are, and who of them is
// there.

#include <optional>
#include <string>
#include <vector>

#include "foundation/AbstractController.h"
#include "protocol/UserApiRequest.h"
#include "social/Friends.h"

class FriendController : public AbstractController<FriendController> {
 public:
  // ---- The list comes with each document of the player; names, pictures and coins a little later. What is known of a
  // friend and where he is stays until then.
  void OnUserGetResponse();
  void TakeFriendInfo(const std::vector<FriendInfo>& known);
  bool IsInitialized() const { return isInitilized_; }  // all has come
  // Those of the social network who play, too. The server tells more of them.
  void OnFbFriendFetched(const std::vector<FriendInfo>& friends);
  static void OnLogout();

  // ---- Changes that the server knows of
  void AddInGameFriend(const AbstractFriend& who, std::int64_t coins = 0);
  void RemoveFriend(const std::string& pid);
  void UpdateStatusChanged(const std::string& pid, PlayerStatus status);
  void SendParchisiFriendRequest(const std::string& pid, ParchisiFriendRequest state,
                                 const std::string& gameInstanceId);

  // ---- Who has sent a lucky key without being a friend
  void SetTemporaryFriend(InvitableFriend who) { tempFriendForLuckyKey_ = std::move(who); }
  const InvitableFriend* IsTemporaryFriend(const std::string& pid, const std::string& snuid) const;  // null if not he

  // ---- On the result of a game, where others can be asked. A hint says so the first few times.
  static bool EligibleForShowAddFriend();
  static bool ShowAddFriendNudgeOnResultPopup();
  static void IncAddFriendNudgeOnResultPopup();

 private:
  engine::Routine FetchFriendInfoFromServer();
  void OnFriendInfoFetched(ResponsePayload<FriendListResponse>& reply);

  bool isInitilized_ = false;
  engine::RoutineHandle request_;  // for what is known of them
  std::optional<InvitableFriend> tempFriendForLuckyKey_;
};
extern template void AbstractController<FriendController>::Make();
