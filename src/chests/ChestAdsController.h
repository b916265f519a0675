#pragma once
// Films that make a chest open sooner.

#include "foundation/AbstractController.h"

class ChestAdsController : public AbstractController<ChestAdsController> {
 public:
  void TriggerAd(const std::string& slotIndex);
  bool IsAdsAvailable() const;
  engine::Event<> OnAdsChange;  // there may be one, or it has ended
  // The chest in that slot now opens sooner.
  engine::Event<const std::string&> OnAdsWatched;

 protected:
  void Initialize() override;

 private:
  void OnAdsAvailabilityChange() { OnAdsChange.Raise(); }
  void OnAdsClosed(bool error, bool hasPaid);

  std::string slotIndex_;  // of the film that is being watched
};
extern template void AbstractController<ChestAdsController>::Make();
