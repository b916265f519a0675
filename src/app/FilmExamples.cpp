// The track of films at its beginning, on its way and at its end.

#include "ads/AdsMilestoneController.h"
#include "app/Preview.h"
#include "player/UserController.h"

namespace {

template <int Count>
void Open() {
  UserModel& user = *UserController::GetCurrentUser();
  user.adsMilestoneInfo.numberOfAdsWatched = Count;
  user.adsMilestoneInfo.isChestRewardCollected = true;
  UserController::Instance().TimeUtility.setFeatureTimeRemaining(LoadTimeFeatureName::ADS_MILESTONE, 34'800'000);
  AdsMilestoneController::Instance().Open(false);
}

const Example kAll[] = {
    {"AdsMilestonePopup", Open<4>, 1.5},
    {"AdsMilestonePopup-new", Open<0>, 1.5},
    {"AdsMilestonePopup-last", Open<14>, 1.5},
    {"AdsMilestonePopup-done", Open<15>, 1.5},
};

}  // namespace
