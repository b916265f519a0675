#pragma once
// The asset bundles in use, by name. What comes with the app is read from there, all else from the cache or from the
// content servers. While a newer version is on its way, the older one serves.

#include <map>
#include <memory>

#include "config/DownloadManager.h"

class AssetBundleWrapper {
 public:
  using BundlePtr = std::shared_ptr<engine::Bundle>;

  const std::string BundleName, Type;  // as first asked for

  explicit AssetBundleWrapper(const AssetBundleParams& first);
  void AddNewVersion(std::uint32_t version, std::uint32_t crc);
  BundlePtr GetAssetBundle() const;  // the newest that is there, or none
  bool IsDownloaded() const;         // the newest that was asked for
  AssetBundleParams GetDownloadParams() const;
  void ClearAssetBundle(bool allObjects);  // unloads those before the newest that was asked for

 private:
  friend class AssetBundleManager;
  struct Version {
    std::uint32_t crc = 0;
    BundlePtr bundle;
  };

  void AddBundle(std::uint32_t version, const BundlePtr& bundle);
  void ClearAllAssetBundles();

  std::map<std::uint32_t, Version> versionDict_;  // never empty
  bool isLoading_ = false;                        // the app's own, which is tried once
};

class AssetBundleManager : public AbstractController<AssetBundleManager> {
 public:
  using BundlePtr = AssetBundleWrapper::BundlePtr;

  BundlePtr getAssetBundle(const std::string& name) const;  // if it is there
  // Gives what there is, and fetches the version that was asked for if it isn't. SYNC has the app's own at once. With
  // `onlyDownload` it goes to the cache alone.
  BundlePtr getAssetBundle(const AssetBundleParams& bundle, DownloadPriority priority, bool onlyDownload = false);
  BundlePtr getAssetBundle(const AssetBundleParams& bundle) {
    return getAssetBundle(bundle, getDefaultPriority(bundle));
  }
  void Unload(const std::string& name, bool allObjects);  // the older versions, from memory
  void removeAssetBundle(const std::string& name);        // all of them, with what came out of them

 private:
  static DownloadPriority getDefaultPriority(const AssetBundleParams& bundle) {
    return bundle.Type == "events" ? DownloadPriority::OWNED : DownloadPriority::NONE;
  }
  void StartDownload(AssetBundleWrapper& wrapper, DownloadPriority priority, bool onlyDownload);
  void LoadPacked(const AssetBundleParams& params);
  void Store(const AssetBundleParams& params, const BundlePtr& bundle);

  std::map<std::string, std::shared_ptr<AssetBundleWrapper>> wrappers_;
};
extern template void AbstractController<AssetBundleManager>::Make();
