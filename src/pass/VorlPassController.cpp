#include "pass/VorlPassController.h"

#include "config/ConfigurationController.h"
#include "config/JsonConfigurations.h"
#include "foundation/DaruCache.h"
#include "foundation/Questions.h"
#include "player/UserController.h"

void VorlPassController::UpdateConfiguration(const VorlPassConfigData& config) {
  if (const std::string version = config.data["version"].Text(); version != DaruCache::VorlPassConfigVersion())
    JsonConfigurations::Instance().Save(JsonConfig::VorlPass, version, config.data.Write());
}

const VorlPassData* VorlPassController::Data() {
  const UserModel* user = UserController::GetCurrentUser();
  return user && user->vorlPassData ? &*user->vorlPassData : nullptr;
}

bool VorlPassController::IsFeatureEligible() const {
  return UserController::GetCurrentUser() && Ask().variant("pawnmere_vorl_pass") >= 2;
}

bool VorlPassController::IsLevelEligible() const { return Data() && TheUser().Level() >= Data()->unlockLevel; }

engine::Json VorlPassController::Season() const {
  const std::string variant = fmt::format("{}", Ask().variant("pawnmere_vorl_pass"));
  const engine::Json& config = JsonConfigurations::Instance().Get(JsonConfig::VorlPass);
  return Data() ? config.At({"data", Data()->eventId, "variants", variant}) : engine::Json();
}

std::vector<VorlPassTierData> VorlPassController::GetTiers() const {
  const engine::Json tiers = Season()["tiers"];
  return tiers.IsMissing() ? std::vector<VorlPassTierData>() : ParseVorlPassTiers(tiers, Data()->startTime);
}

VorlPassThemeData VorlPassController::GetTheme() const {
  VorlPassThemeData theme;
  theme.Deserialize(Season()["theme"]);
  return theme;
}

VorlPassPriceInfo VorlPassController::GetPriceInfo() const {
  VorlPassPriceInfo price;
  price.Deserialize(Season()["priceInfo"]);
  return price;
}

void VorlPassController::FetchVorlPassPack() const {
  const VorlPassPriceInfo price = GetPriceInfo();
  if (price.pkgId.empty()) return;
  ConfigurationController::Instance().AddProductsToFetch(
      {.source = "vorl_pass", .packs = {{price.pkgId, {.pkg_id = price.pkgId, .price = price.amount}}}});
}

void VorlPassController::UpdateVorlPassMilestoneProgressData(const VorlPassProgression& progression) {
  if (!IsFeatureEligible() || !IsVorlPassRunning() || progression.milestone < Data()->MilestoneProgress) return;
  UserController::GetCurrentUser()->vorlPassData->MilestoneProgress = progression.milestone;
  ShowGpProgressAnimation = true;
}
