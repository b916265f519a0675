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
  std::string PlacementId;  // of those for free coins
};
