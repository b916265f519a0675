#pragma once
// The popups that come by themselves as the player enters the lobby, one at a time.

#include "engine/Component.h"

class LobbyPopups : public engine::Component {
 public:
  void CheckAndShowStarterPackPopup() {}
  void checkAndShowEventEndRewards() {}
  void CheckAndShowPiggyResetTimerPopup() {}
  void CheckAndShowMiniEventUncollectedRewards() {}
  void CheckAndShowInterstitialAds() {}
  void CheckAndShowLevelUpPopup();
  void CheckAndShowRatingPopupAndInterstitial() {}
  void CheckAndShowNoAdsPopup() {}
  void CheckAndShowDiceLandIntroPopup(bool isFetchComplete) {}
};
