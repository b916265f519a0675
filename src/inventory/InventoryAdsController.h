#pragma once
// Films that earn things for the inventory, one step each.

#include "foundation/AbstractController.h"

class InventoryAdsController : public AbstractController<InventoryAdsController> {
 public:
  // For a pack and its kind of item, "dice".
  void TriggerAd(const std::string& viewName, const std::string& assetType);
  bool IsAdsAvailable() const;
  engine::Event<> OnAdsChange;  // there may be one, or it has ended

 protected:
  void Initialize() override;

 private:
  void OnAdsAvailabilityChange() { OnAdsChange.Raise(); }
  void OnAdsClosed(bool error, bool hasPaid);

  std::string viewName_, assetType_;  // of the film that is being watched
};
extern template void AbstractController<InventoryAdsController>::Make();
