#pragma once
// Cash for a film: from the lobby's button, and in another form now and then by itself.

#include "popups/PopupBase.h"

namespace engine {
class Image;
class Label;
}  // namespace engine
struct AdsInfo;

class WatchAdsPopup : public PopupBase {
 public:
  virtual void InitWatchAdsScreen(const AdsInfo& adsInfo);
  // What the last film has brought. So far only icons that fly to the purse tell it.
  void InitCongratulationsScreen(const std::string& type, std::int64_t rewardAmount);

  void OnWatchAdClicked();
  void OnCollectClicked();

 protected:
  virtual bool ComesByItself() const { return false; }
  void ShowReward(const AdsInfo& adsInfo, const char* cashToken);
  void ShowCount(const char* token, int count);

 private:
  void ShowAmount(const std::string& type, std::int64_t amount, const char* token);
  void ShowOffer(bool isShown);

  std::string placement_;
  engine::Ref<engine::Image> icon_;
  engine::Ref<engine::Label> amount_, count_;
  engine::Ref<engine::Entity> watch_, collect_;

  OPERATIONS(OnWatchAdClicked, OnCollectClicked)
  FIELDS(icon_, amount_, count_, watch_, collect_)
};
