#include "store/PiggyController.h"

#include "config/ExperimentController.h"
#include "foundation/DaruCache.h"
#include "foundation/Numbers.h"
#include "startup/UserController.h"
#include "store/StoreRecords.h"

bool PiggyController::IsPiggyFeaturePresent() const {
  return ExperimentController::Instance().GetVariantForExperiment(
             ExperimentController::ExperimentNames::DARU_PIGGY_BANK) > 1;
}

const PiggyWalletConfig* PiggyController::getCurrentPiggyCurrentPack() const {
  const UserModel* user = UserController::GetCurrentUser();
  if (!user) return nullptr;
  for (const PiggyWalletConfig& one : user->piggy_wallet_config)
    if (one.minLevel <= user->Level() && user->Level() <= one.maxLevel) return &one;
  return nullptr;
}

std::int64_t PiggyController::MaxWalletLimit() const {
  const PiggyWalletConfig* pack = getCurrentPiggyCurrentPack();
  return pack ? pack->maxVal : 0;
}

bool PiggyController::IsPiggyFull() const {
  return MaxWalletLimit() > 0 && TheUser().piggy_wallet >= MaxWalletLimit();
}

void PiggyController::setOldPiggyBalance() {
  const UserModel* user = UserController::GetCurrentUser();
  oldBalance_ = user ? user->piggy_wallet : 0;
}

void PiggyController::IncrementPiggyWallet(std::int64_t amount) {
  setOldPiggyBalance();
  UserModel* user = UserController::GetCurrentUser();
  if (!user || !getCurrentPiggyCurrentPack()) return;
  user->piggy_wallet = std::min(Utils::Sum(oldBalance_, amount), MaxWalletLimit());
  if (user->piggy_wallet > oldBalance_ && user->piggy_wallet == MaxWalletLimit())
    DaruCache::SetEnableLobbyPiggyRedDot(true);
}
