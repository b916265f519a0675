#include "lobby/LobbyModes.h"

#include "engine/Template.h"
#include "foundation/Feedback.h"
#include "foundation/Telemetry.h"
#include "lobby/LobbyTap.h"
#include "session/GameController.h"
#include "startup/UserController.h"

COMPONENT(LobbyModes)

namespace {

std::int64_t LowestBet(const UserModel& user, RuleType rule, GameType type) {
  constexpr std::int64_t kUsual = 500;
  const auto found = user.daruBets.find(UserModel::KeyOf(rule, type));
  if (found == user.daruBets.end() || found->second.BetAmount.empty()) return kUsual;
  return *std::ranges::min_element(found->second.BetAmount);
}

}  // namespace

void LobbyModes::OnlineStartgamepopup(bool isExpert) {
  constexpr RuleType kRule = RuleType::PARCHEESI;
  constexpr GameType kType = GameType::TYPE_1v1;
  Telemetry::Count({"button", 1, "lobby_mode", "Online", "", "parcheesi"});
  LobbyTap::Click();
  if (LobbyTap::IsOffline("ONLINE_MSG_TOKEN")) return;
  const UserModel* user = UserController::GetCurrentUser();
  if (!user) return;
  Utils::ShowSpinner(OnlineButton);
  GameController::Instance().TryRoomJoin(kRule, kType, LowestBet(*user, kRule, kType),
                                         {.SideColor = engine::Color(0, 1, 0), .IsExpert = isExpert});
}

void LobbyModes::OnComputerGamePressed() {
  Telemetry::Count({"button", 1, "lobby_mode", "Computer"});
  LobbyTap::Click();
  GameController::Instance().TryLocalRoomJoin(RuleType::PARCHEESI, GameType::TYPE_1v1, 1, 1);
}

void LobbyModes::RemoveOnlineSpinner() { Utils::HideSpinner(OnlineButton); }
