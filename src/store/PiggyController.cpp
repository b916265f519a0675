#include "store/PiggyController.h"

#include "foundation/Questions.h"
#include "startup/UserController.h"

bool PiggyController::IsPiggyFeaturePresent() const { return Ask().variant("daru_piggy_bank") > 1; }

bool PiggyController::IsPiggyFull() const {
  const UserModel& user = TheUser();
  const int level = user.Level();
  return std::ranges::any_of(user.piggy_wallet_config, [&](const PiggyWalletConfig& one) {
    return one.minLevel <= level && level <= one.maxLevel && user.piggy_wallet >= one.maxVal;
  });
}
