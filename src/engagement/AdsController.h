#pragma once
// Ads: when one is due, and what it earns.

#include <map>
#include <string>

#include "foundation/AbstractController.h"

class AdsController : public AbstractController<AdsController> {
 public:
  // ---- Videos that earn something, by the place where they are offered
  using Parameters = std::map<std::string, std::string>;
  bool IsRewardedVideoAvailable(const std::string&) const { return false; }
  void ShowRewardedVideo(const std::string&, const Parameters& = {}) {}
  // With whether it went wrong.
  engine::Event<bool>& OnRewarded(const std::string& placement) { return rewarded_[placement]; }
  engine::Event<bool>& OnClosed(const std::string& placement) { return closed_[placement]; }

 private:
  std::map<std::string, engine::Event<bool>> rewarded_, closed_;
};
