#include "store/DailyDealsInfo.h"

#include "engine/Label.h"
#include "localisation/QJLanguageSupport.h"
#include "store/StoreDailyDealsController.h"

COMPONENT(DailyDealsInfo)

void DailyDealsInfo::OnPopupEnable() {
  const double hours = StoreDailyDealsController::Instance().fetchStoreDailyDeals().seasonDuration;
  Write(*hours_, "STORE_DAILY_DEALS_RULE1", {{"num", std::lrint(hours)}});
}
