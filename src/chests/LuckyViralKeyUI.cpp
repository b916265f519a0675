#include "chests/LuckyViralKeyUI.h"

#include "foundation/Telemetry.h"
#include "leagues/NameInGold.h"
#include "leagues/NameInGoldController.h"
#include "player/UserController.h"
#include "popups/Taps.h"
#include "profile/ProfilePicComponent.h"
#include "social/FriendController.h"
#include "social/ViralController.h"

COMPONENT(LuckyViralKeyUI)

namespace {

// Senders of the game's first keys, who are nobody's friends.
constexpr struct {
  std::string_view snuid, name;
  int avatar;
} kFirstSenders[] = {{"1234", "Mila", 4}, {"2345", "Noah", 9}, {"3456", "Lena", 10}, {"4567", "Emil", 8},
                     {"5678", "Ida", 3},  {"1231", "Hugo", 7}, {"1232", "Nora", 6},  {"1233", "Otto", 3}};

}  // namespace

void LuckyViralKeyUI::SetState(ViralState state) {
  State = state;
  NoKeysLayer->SetActive(state == ViralState::DEFAULT);
  UsedKeysLayer->SetActive(state == ViralState::USED);
  UnusedKeysLayer->SetActive(state == ViralState::UNUSED);
}

void LuckyViralKeyUI::InitializeKey(const InboxViralData& key) {
  SetState(ViralState::UNUSED);
  ViralId = key.Vid;
  Snuid = key.Snuid;
  Pid = key.Pid;
  const Friends& friends = TheUser().MyFriends;
  const InvitableFriend* sender = Snuid.empty() ? friends.getFriendByPid(Pid) : friends.getFriendBySnuid(Snuid);
  if (!sender) sender = FriendController::Instance().IsTemporaryFriend(Pid, Snuid);
  const auto first = std::ranges::find(kFirstSenders, Snuid, [](const auto& one) { return one.snuid; });
  const bool isFirst = first != std::end(kFirstSenders);
  const std::string name = sender && !sender->Name.empty() ? sender->Name
                           : isFirst                       ? std::string(first->name)
                                                           : "Guest_8347";
  picture_->SetProfilePicture(Snuid, sender ? sender->SnAvatarId : isFirst ? first->avatar : -1);
  ProfileName->Show(name, NameInGoldController::Instance().HasNameInGold(Pid));
}

void LuckyViralKeyUI::OnViralKeyUsed() {
  Taps::Click();
  if (Taps::IsOffline()) return Telemetry::Count({"chest", 1, "use_key", Snuid, "user_offline"});
  if (State == ViralState::USED) return;
  const InvitableFriend* sender = Pid.empty() ? TheUser().MyFriends.getFriendBySnuid(Snuid) : nullptr;
  ViralController::Instance().ProcessLuckyCardViral(ViralId, Offset, sender ? sender->Pid : Pid);
  Telemetry::Count({"chest", Offset, "use_key", Snuid});
  SetState(ViralState::USED);
  OnViralKeyUsedAction(Offset);
}

void LuckyViralKeyUI::OnGetKeys() {
  Telemetry::Count({"chest", Offset, "send_key_friend"});
  OnViralKeyUsedAction(-1);
}
