#include "player/ToldOnce.h"

#include "player/UserDocument.h"

namespace {

template <class Answer>
void TakeOverCommon(Answer& to, const Answer& old) {
  if (old.daily_bonus_granted && !std::exchange(to.daily_bonus_granted, true)) {  // with what is in it
    to.bMeta = old.bMeta;
    to.progressiveDbData = old.progressiveDbData;
  }
  if (to.popupData.type == 0) to.popupData = old.popupData;
  if (to.friendRefCodeData.refDataPid.empty()) to.friendRefCodeData = old.friendRefCodeData;
}

}  // namespace

void TakeOver(ReceiptGetResponse& to, const ReceiptGetResponse& old) {
  TakeOverCommon(to, old);
  to.ChestRewards.insert(to.ChestRewards.begin(), old.ChestRewards.begin(), old.ChestRewards.end());
  if (to.eventEndReward.empty()) to.eventEndReward = old.eventEndReward;
  if (!to.taskProgress.dailyChallenge) to.taskProgress.dailyChallenge = old.taskProgress.dailyChallenge;
  if (!to.taskProgress.miniEvents) to.taskProgress.miniEvents = old.taskProgress.miniEvents;
  if (!to.taskProgress.vorlPass) to.taskProgress.vorlPass = old.taskProgress.vorlPass;
  to.shouldShowRatingPopup |= old.shouldShowRatingPopup;
  to.shouldShowReferralPopup |= old.shouldShowReferralPopup;
  to.dontShowInterstitial |= old.dontShowInterstitial;
}

void TakeOver(UserGetResponse& to, const UserGetResponse& old) {
  if (to.user.pid != old.user.pid) return;
  TakeOverCommon(to.user, old.user);
  to.user.offersNoAds |= old.user.offersNoAds;
  if (to.user.deleteIds.empty()) to.user.deleteIds = old.user.deleteIds;
}
