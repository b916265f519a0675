// The track of films at its beginning, on its way and at its end.

#include "actions/ActionController.h"
#include "app/Preview.h"
#include "lobby/PopupSteps.h"
#include "player/UserController.h"

namespace {

template <int Count>
void Open() {
  UserModel& user = *UserController::GetCurrentUser();
  user.adsMilestoneInfo.numberOfAdsWatched = Count;
  user.adsMilestoneInfo.isChestRewardCollected = true;
  UserController::Instance().TimeUtility.setFeatureTimeRemaining(LoadTimeFeatureName::ADS_MILESTONE, 34'800'000);
  Run(ActionShowPopup::Create(POPUPS.ADS_MILESTONE_POPUP));
}

const Example kAll[] = {
    {"AdsMilestonePopup", Open<4>, 1.5},
    {"AdsMilestonePopup-new", Open<0>, 1.5},
    {"AdsMilestonePopup-last", Open<14>, 1.5},
    {"AdsMilestonePopup-done", Open<15>, 1.5},
};

}  // namespace
