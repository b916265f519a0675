#include "chests/ChestController.h"

#include "config/ExperimentController.h"
#include "config/JsonConfigurations.h"

void ChestController::Initialize() {
  JsonConfigurations::Instance().OnLoaded.Add(this, [this](JsonConfig which) {
    if (which == JsonConfig::Chests) ReadConfig();
  });
  ReadConfig();
}

void ChestController::ReadConfig() {
  const engine::Json& config = JsonConfigurations::Instance().Get(JsonConfig::Chests);
  // The first variants share the entry "2".
  auto ofVariant = [&](const char* part, const char* experiment) {
    const int variant = ExperimentController::Instance().GetVariantForExperiment(experiment);
    return config[part][fmt::format("{}", variant < 3 ? 2 : variant)];
  };
  ChestConfig.clear();
  ChestAdsReduction.clear();
  for (const engine::Json& one : ofVariant("chests", ExperimentNames::CHEST_FRAGMENT_GRANT_V1).Items())
    ChestConfig.emplace_back().Deserialize(one);
  const engine::Json ads = ofVariant("ads", ExperimentNames::CHEST_FRAGMENT_ADS);
  if (ads.IsMissing()) return;
  ChestAdsWatchLimit = ads.Has("adLimit") ? ads["adLimit"].Int() : -1;
  engine::FromJson(ChestAdsReduction, ads["reductions"]);
}
