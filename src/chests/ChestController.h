#pragma once
// The chests that the player has, and the time that each takes to open.

#include <vector>

#include "chests/Chest.h"
#include "foundation/AbstractController.h"

// How much sooner a chest of that type opens for each ad.
struct ChestAdsReduction {
  std::string chestType;
  int timerReductionPerAd = 0, timerMargin = 0;  // ms; with no more than the margin left there is no ad

  FIELDS(chestType, timerReductionPerAd, timerMargin)
};

class ChestController : public AbstractController<ChestController> {
 public:
  bool IsChestFTUEEnabled = true;
  std::int64_t TimeToNextAd = 0;  // s since 1970

  // ---- The configuration, for the player's variant of it
  std::vector<Chest> ChestConfig;  // what chests of each type are like
  std::vector<::ChestAdsReduction> ChestAdsReduction;
  int ChestAdsWatchLimit = 0;  // ads a day

 protected:
  void Initialize() override;

 private:
  void ReadConfig();
};
