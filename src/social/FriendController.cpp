#include "social/FriendController.h"

#include "startup/UserController.h"

namespace {

// "73150311_1_10220000417721": the player, the number of the network, his id there.
bool IsIn(const std::vector<std::string>& list, const std::string& pid) {
  return std::ranges::any_of(list, [&pid](const std::string& one) { return one.starts_with(pid + "_"); });
}

}  // namespace

bool FriendController::IsFbFriend(const std::string& pid) const { return IsIn(TheUser().sn_friend_list, pid); }
bool FriendController::IsInGameFriend(const std::string& pid) const { return IsIn(TheUser().in_app_friend_list, pid); }

void FriendController::AddInGameFriend(const AbstractFriend& who) {
  UserModel* user = UserController::GetCurrentUser();
  if (!user) return;
  friends_[who.Pid] = {who.Pid, who.Snuid, who.Name, 0, FriendTypeEnum::InGameFriend, who.SnAvatarId};
  if (!IsInGameFriend(who.Pid))
    user->in_app_friend_list.push_back(fmt::format("{}_{}_{}", who.Pid, who.Snuid.empty() ? 0 : 1, who.Snuid));
}

void FriendController::RemoveFriend(const std::string& pid) {
  friends_.erase(pid);
  if (UserModel* user = UserController::GetCurrentUser())
    std::erase_if(user->in_app_friend_list, [&pid](const std::string& one) { return one.starts_with(pid + "_"); });
}
