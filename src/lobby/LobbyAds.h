#pragma once
// The buttons that offer an ad, and the daily bonus that shares their place.

#include "engine/Component.h"

class LobbyAds : public engine::Component {
 public:
  void RegisterAdsCallback() {}
  void OnRewardedVideoAdClosed(bool error) {}
  void CheckAndShowAdsMilestonePopup() {}
  void CheckAndShowCashOnAds() {}
  void CheckAndShowCashOnAdsButton() {}
  void CheckAndShowInterstitialAds() {}
};
