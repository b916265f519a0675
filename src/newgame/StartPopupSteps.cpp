#include "newgame/StartPopupSteps.h"

#include "actions/AbstractAction.h"
#include "session/GameController.h"
#include "startup/UserController.h"

namespace {

std::int64_t LowestBet(RuleType rule, GameType type) {
  constexpr std::int64_t kUsual = 500;
  const UserModel* user = UserController::GetCurrentUser();
  if (!user) return kUsual;
  const auto found = user->daruBets.find(UserModel::KeyOf(rule, type));
  if (found == user->daruBets.end() || found->second.BetAmount.empty()) return kUsual;
  return *std::ranges::min_element(found->second.BetAmount);
}

ActionPtr Play(RuleType rule, GameType type) {
  if (type == GameType::NONE) type = GameType::TYPE_1v1;
  return AtOnce("ActionShowOnlineGamePopup",
                [=] { GameController::Instance().TryRoomJoin(rule, type, LowestBet(rule, type)); });
}

}  // namespace

ActionPtr ActionShowOnlineGamePopup::Create(RuleType ruleType, GameType gameType, const Options&) {
  return Play(ruleType, gameType);
}
ActionPtr ActionShowOnlineGamePopup::CreateOnline(GameType gameType, RuleType ruleType) {
  return Play(ruleType, gameType);
}
ActionPtr ActionShowOnlineGamePopup::CreatePrivate(const std::string& pid, RuleType ruleType) {
  return CreatePrivateWithVideoEnabled(pid, ruleType, false);
}
ActionPtr ActionShowOnlineGamePopup::CreatePrivateWithVideoEnabled(const std::string& pid, RuleType ruleType,
                                                                   bool videoEnabled) {
  return AtOnce("ActionShowOnlineGamePopup", [=] {
    GameController::Instance().CreatePrivateRoom(ruleType, GameType::TYPE_PRIVATE,
                                                 LowestBet(ruleType, GameType::TYPE_PRIVATE), Constants::kRed, pid,
                                                 videoEnabled);
  });
}
ActionPtr ActionShowOnlineGamePopup::CreateOffline() {
  return AtOnce("ActionShowOnlineGamePopup", [] {
    GameController::Instance().TryLocalRoomJoin(RuleType::PARCHEESI, GameType::TYPE_1v1, 1, 1);
  });
}

ActionPtr ActionResetBetSelectPopup::Create() {
  return AtOnce("ActionResetBetSelectPopup", [] {});
}
ActionPtr ActionThemedLobbyHudSet::Create(bool, PopupRequiresHud) {
  return AtOnce("ActionThemedLobbyHudSet", [] {});
}
