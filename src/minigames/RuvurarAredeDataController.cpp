#include "minigames/RuvurarAredeDataController.h"

#include "config/ConfigurationController.h"

template void AbstractController<RuvurarAredeDataController>::Make();

void RuvurarAredeDataController::FetchRuvurarAredePack() const {
  if (!IsEligible()) return;
  ConfigurationController::Instance().AddProductsToFetch(
      {.source = "scratch_mania", .packs = {{IAP_PACK, {.subscriptionName = IAP_PACK, .price = {200, 1.99}}}}});
}
