// What the server tells of friends, and what it is told.

#include "config/ExperimentController.h"
#include "foundation/Constants.h"
#include "foundation/DaruCache.h"
#include "foundation/Telemetry.h"
#include "player/UserController.h"
#include "protocol/NetworkController.h"
#include "protocol/UserApiController.h"
#include "social/FriendController.h"

namespace {

// "73150311_1_10220000417721": the player, the number of the network, his id there.
std::vector<std::string> PidsIn(const std::vector<std::string>& list) {
  std::vector<std::string> pids;
  for (const std::string& one : list) pids.push_back(one.substr(0, one.find('_')));
  return pids;
}

}  // namespace

void FriendController::OnUserGetResponse() {
  friends_.clear();
  FetchFriendInfoFromServer();
}

void FriendController::FetchFriendInfoFromServer() {
  std::vector<std::string> pids = PidsIn(TheUser().sn_friend_list);
  std::ranges::copy(PidsIn(TheUser().in_app_friend_list), std::back_inserter(pids));
  isInitilized_ = pids.empty();
  if (isInitilized_) return;
  Start(NetworkController::PostRequest<FriendListResponse>(
      UserApiController::Instance().getActiveApiUrl() + "/user/getFriendInfo",
      {{"pidlist", fmt::format("{}", fmt::join(pids, ","))}}, {this, &FriendController::OnFriendInfoFetched}));
}

void FriendController::OnFriendInfoFetched(ResponsePayload<FriendListResponse>& reply) {
  if (!reply.Success || !reply.Payload) {
    Telemetry::Count({"debug", 1, "fetch_friend_info", "failure"});
    Cancel("fetch");
    return After("fetch", 0.5, [this] { FetchFriendInfoFromServer(); });
  }
  const std::vector<std::string> network = PidsIn(TheUser().sn_friend_list);
  for (const FriendInfo& one : reply.Payload->GetFriendData()) {
    const bool isOfNetwork = std::ranges::find(network, one.pid) != network.end();
    friends_[one.pid] = {one.pid,
                         one.id,
                         one.first_name,
                         one.coins,
                         isOfNetwork ? FriendTypeEnum::FbFriend : FriendTypeEnum::InGameFriend,
                         one.snAvatarId};
  }
  isInitilized_ = true;
}

const InvitableFriend* FriendController::getFriendByPid(const std::string& pid) const {
  const auto found = friends_.find(pid);
  return found == friends_.end() ? nullptr : &found->second;
}

void FriendController::SendParchisiFriendRequest(const std::string& pid, ParchisiFriendRequest state,
                                                 const std::string& gameInstanceId) {
  Start(NetworkController::PostRequest<EmptyResponse>(
      UserApiController::Instance().getActiveApiUrl() + "/user/inGameFriendReq",
      {{"pid", TheUser().Pid},
       {"fr_pid", pid},
       {"state", std::to_string(static_cast<int>(state))},
       {"gid", gameInstanceId}}));
}

// ---- On the result of a game

bool FriendController::EligibleForShowAddFriend() {
  return ExperimentController::Instance().GetVariantForExperiment(ExperimentNames::ADD_FRIEND_RESULT_SCREEN) == 2;
}

bool FriendController::ShowAddFriendNudgeOnResultPopup() {
  return DaruCache::AddFriendToolTipOnResultPopup() < Constants::MAX_ADD_FRIEND_TOOL_TIP_ON_RESULT;
}

void FriendController::IncAddFriendNudgeOnResultPopup() {
  if (ShowAddFriendNudgeOnResultPopup())
    DaruCache::SetAddFriendToolTipOnResultPopup(DaruCache::AddFriendToolTipOnResultPopup() + 1);
}
