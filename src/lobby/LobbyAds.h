#pragma once
// The buttons that offer an ad, and the daily bonus that shares their place.

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Time.h"

class CashOnAdsNotificationBadge;
class DailyBonusNotificationBadge;
class FeatureNotifComponent;
class WatchAdNotificationBadge;

class LobbyAds : public engine::Component {
 public:
  // ---- What the videos tell
  void RegisterAdsCallback();  // takes the place of an earlier one
  void OnRewardedVideoAvailable(bool available);
  void OnRewardedVideoAdClosed(bool error);

  // ---- Which buttons there are
  static bool IsCashOn();             // he is offered cash for films, and has some left
  static float DaysSinceCashOffer();  // the last one that came by itself
  void CheckAndShowAdsMilestonePopup();
  void UpdateAdsMilestoneButton();  // another number of films is left
  void CheckAndShowCashOnAds();
  void CheckAndShowCashOnAdsButton();

  // One after a game, unless another is due for coins.
  void CheckAndShowInterstitialAds();

  void UpdateDailyBonusNotification();  // it was collected

  // ---- Taps
  void OnWatchAdsClicked();
  void OnAdsMilestoneClicked();
  void OnCashOnAdsClicked();
  void OnDailyBonusClicked();

 protected:
  void OnDisable() override { UnRegisterCallback(); }

 private:
  void UnRegisterCallback();
  void Count(const char* phylum, const std::string& genus = "") const;
  void ShowVideo(bool isReady);
  void ShowCashVideo(bool isReady);
  void ShowBubble();

  engine::Ref<WatchAdNotificationBadge> VideoButton;
  engine::Ref<CashOnAdsNotificationBadge> CashOnAdsButton;
  engine::Ref<DailyBonusNotificationBadge> DailyBonusButton;
  engine::Ref<engine::Entity> AdsMilestoneLobbyButton;
  engine::Ref<FeatureNotifComponent> adsMilestoneBadge_;
  std::vector<std::string> placements_;  // registered for
  const std::int64_t startedAt_ = engine::Time::UtcMilliseconds();
  int adsInitializeCount_ = 0;
  bool isBubbleShown_ = false;

  FIELDS(VideoButton, CashOnAdsButton, DailyBonusButton, AdsMilestoneLobbyButton, adsMilestoneBadge_)
  OPERATIONS(OnWatchAdsClicked, OnAdsMilestoneClicked, OnCashOnAdsClicked, OnDailyBonusClicked)
};
