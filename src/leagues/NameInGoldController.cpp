#include "leagues/NameInGoldController.h"

#include "config/ConfigurationController.h"

void NameInGoldController::RegisterFakeNameInGold(std::unique_ptr<IFakeNameInGold> feature, FakeNameInGoldType type) {
  feature->Init(ConfigurationController::Instance().FakeNameInGoldConfiguration());
  FakeNameInGoldFeatures[type] = std::move(feature);
}
