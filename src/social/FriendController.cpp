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

void FriendController::AddInGameFriend(const std::string& pid, const std::string& snuid) {
  UserModel* user = UserController::GetCurrentUser();
  if (!user || IsInGameFriend(pid)) return;
  user->in_app_friend_list.push_back(fmt::format("{}_{}_{}", pid, snuid.empty() ? 0 : 1, snuid));
}

void FriendController::RemoveFriend(const std::string& pid) {
  if (UserModel* user = UserController::GetCurrentUser())
    std::erase_if(user->in_app_friend_list, [&pid](const std::string& one) { return one.starts_with(pid + "_"); });
}
