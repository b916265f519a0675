#pragma once
// Special offers: bundles of several things for real money, as the server has chosen them for this player. Each can be
// bought some times a day and some times in all.

#include "foundation/AbstractController.h"
#include "foundation/OrderedMap.h"
#include "store/BundleRecords.h"

class BundleController : public AbstractController<BundleController> {
 public:
  // ---- What there is
  void ParseBundleMetaData(const engine::Json& data);  // of the player's document
  const OrderedMap<std::string, BundlePackData>& BundlePacks() const { return config_.BundlePacks; }
  float AutoScrollDelay() const { return config_.AutoScrollDelay; }
  std::string GetBundleId(const std::string& packageId) const;

  // ---- What he can have of it
  // In the order of the store, with those that he can have again from midnight on.
  std::vector<const BundlePackData*> GetOffers() const;
  bool HasCrossedDailyCap(const BundlePackData& bundle) const;
  bool IsItemInBundle(std::string assetId, const std::string& assetType) const;

  // ---- Bought: it counts at once, the server tells its own count with the next document.
  void OnBundlePurchase(const std::string& packageId);
  const std::string& GetLastPurchasedBundlePackage() const { return lastBundlePackPurchased_; }  // of this run

 protected:
  void Initialize() override;

 private:
  void ParseBundleConfigData(const engine::Json& data);
  void FetchBundlePacks() const;
  bool IsOffered(const BundlePackData& bundle, const BundlePackMetaData& counts) const;
  int DailyCount(const BundlePackMetaData& counts) const;

  BundleConfig config_;
  std::vector<BundlePackMetaData> metaPacks_;
  std::int64_t day_ = 0;  // of their daily counts, since 1970 UTC
  std::string lastBundlePackPurchased_;
};
extern template void AbstractController<BundleController>::Make();
