#include "tutorials/FTUEController.h"

#include "player/UserController.h"
#include "session/GameController.h"

namespace {

bool IsParcheesi() { return GameController::Instance().RuleType() == RuleType::PARCHEESI; }

// Than Parcheesi.
std::int64_t OtherGames(const UserModel& user) {
  return user.GamesPLayed - user.GetGamesPlayedByRuleType(RuleType::PARCHEESI);
}

}  // namespace

bool FTUEController::IsFTUECompleted() const { return (IsParcheesi() ? ftueStepParcheesi_ : ftueStep_) > 1; }

bool FTUEController::FTUEEnabled() const {
  const UserModel* user = UserController::GetCurrentUser();
  return user && OtherGames(*user) <= 1 && (FTUEVisible || !IsFTUECompleted()) &&
         !GameController::Instance().IsPrivate();
}

bool FTUEController::ShowPowerupFtue() const {
  const UserModel* user = UserController::GetCurrentUser();
  return user && OtherGames(*user) > 1 && user->GamesPLayed < 5;
}

void FTUEController::StepComplete() { ++(IsParcheesi() ? ftueStepParcheesi_ : ftueStep_); }
