#include "social/FriendController.h"

#include "foundation/Telemetry.h"
#include "notices/SliderNotificationController.h"
#include "player/UserController.h"

template void AbstractController<FriendController>::Make();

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

void FriendController::UpdateStatusChanged(const std::string& pid, PlayerStatus status) {
  auto found = friends_.find(pid);
  if (found == friends_.end() || found->second.OnlineStatus == status) return;
  const PlayerStatus old = std::exchange(found->second.OnlineStatus, status);
  const auto isOnline = [](const auto& one) {
    return one.second.FriendType == FriendTypeEnum::InGameFriend &&
           one.second.OnlineStatus != PlayerStatus::STATUS_OFFLINE;
  };
  Telemetry::Count({"friend_list", static_cast<int>(std::ranges::count_if(friends_, isOnline)), "online_friends"});
  if (old == PlayerStatus::STATUS_OFFLINE) SliderNotificationController::Instance().QueueFriendComingOnline(pid);
}

int FriendController::GetOnlineTotalFriendCount() const {
  return static_cast<int>(std::ranges::count_if(
      friends_, [](const auto& one) { return one.second.OnlineStatus != PlayerStatus::STATUS_OFFLINE; }));
}
