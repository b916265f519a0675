#pragma once
// The banner above a game: whether there is one, and how much room it takes.

#include "foundation/AbstractController.h"

class BannerAdsController : public AbstractController<BannerAdsController> {
 public:
  bool IsEnabledInGame() const;
  float GetBannerAdsHeight(bool calculate);  // pixels
  void ShowBannerAds(const std::string& placement);
  void HideBannerAds();

  static float CalculateBannerHeight();  // pixels

  bool IsUserEligibleForBanner = false;  // says the server

 protected:
  void Initialize() override;

 private:
  void CheckScreen();

  bool isDeviceSupported_ = true;
  float height_ = 0;  // 0 while it is hidden
};
extern template void AbstractController<BannerAdsController>::Make();
