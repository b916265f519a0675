#include "pass/VorlPassController.h"

#include "foundation/Questions.h"
#include "startup/UserController.h"

const VorlPassData* VorlPassController::Data() {
  const UserModel* user = UserController::GetCurrentUser();
  return user && user->vorlPassData ? &*user->vorlPassData : nullptr;
}

bool VorlPassController::IsFeatureEligible() const {
  return UserController::GetCurrentUser() && Ask().variant("pawnmere_vorl_pass") >= 2;
}

bool VorlPassController::IsLevelEligible() const { return Data() && TheUser().Level() >= Data()->unlockLevel; }

void VorlPassController::UpdateConfiguration(const VorlPassConfigData& config) {
  Tiers.clear();
  if (!Data()) return;
  const std::string variant = fmt::format("{}", Ask().variant("pawnmere_vorl_pass"));
  const engine::Json tiers = config.data.At({"data", Data()->eventId, "variants", variant, "tiers"});
  if (!tiers.IsMissing()) Tiers = ParseVorlPassTiers(tiers, Data()->startTime);
}
