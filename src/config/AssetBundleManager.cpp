#include "config/AssetBundleManager.h"

#include "config/AssetController.h"
#include "config/ConfigurationController.h"
#include "engine/Bundle.h"
#include "engine/Unicode.h"

template void AbstractController<AssetBundleManager>::Make();

// ---- One bundle

AssetBundleWrapper::AssetBundleWrapper(const AssetBundleParams& first)
    : BundleName(first.BundleName), Type(first.Type), versionDict_{{first.Version, {.crc = first.Crc}}} {}

void AssetBundleWrapper::AddNewVersion(std::uint32_t version, std::uint32_t crc) {
  if (version > versionDict_.rbegin()->first) versionDict_[version].crc = crc;
}

AssetBundleWrapper::BundlePtr AssetBundleWrapper::GetAssetBundle() const {
  for (auto one = versionDict_.rbegin(); one != versionDict_.rend(); ++one)
    if (one->second.bundle) return one->second.bundle;
  return nullptr;
}

bool AssetBundleWrapper::IsDownloaded() const { return versionDict_.rbegin()->second.bundle != nullptr; }

AssetBundleParams AssetBundleWrapper::GetDownloadParams() const {
  const auto& [version, newest] = *versionDict_.rbegin();
  return {.BundleName = BundleName, .Version = version, .Type = Type, .Crc = newest.crc};
}

void AssetBundleWrapper::AddBundle(std::uint32_t version, const BundlePtr& bundle) {
  if (IsDownloaded()) return;
  ClearAssetBundle(false);
  versionDict_[version].bundle = bundle;
}

void AssetBundleWrapper::ClearAssetBundle(bool allObjects) {
  for (auto one = versionDict_.begin(); one != std::prev(versionDict_.end()); ++one)
    if (one->second.bundle) std::exchange(one->second.bundle, nullptr)->Unload(allObjects);
}

void AssetBundleWrapper::ClearAllAssetBundles() {
  for (auto& [number, one] : versionDict_)
    if (one.bundle) std::exchange(one.bundle, nullptr)->Unload(true);
}

// ---- All of them

AssetBundleManager::BundlePtr AssetBundleManager::getAssetBundle(const std::string& name) const {
  auto found = wrappers_.find(name);
  return found == wrappers_.end() ? nullptr : found->second->GetAssetBundle();
}

AssetBundleManager::BundlePtr AssetBundleManager::getAssetBundle(const AssetBundleParams& bundle,
                                                                 DownloadPriority priority, bool onlyDownload) {
  if (bundle.BundleName.empty()) return nullptr;
  std::shared_ptr<AssetBundleWrapper>& known = wrappers_[bundle.BundleName];
  if (!known) known = std::make_shared<AssetBundleWrapper>(bundle);
  const std::shared_ptr<AssetBundleWrapper> wrapper = known;
  wrapper->AddNewVersion(bundle.Version, bundle.Crc);
  if (!wrapper->IsDownloaded()) StartDownload(*wrapper, priority, onlyDownload);
  return wrapper->GetAssetBundle();
}

void AssetBundleManager::Unload(const std::string& name, bool allObjects) {
  if (auto found = wrappers_.find(name); found != wrappers_.end()) found->second->ClearAssetBundle(allObjects);
}

void AssetBundleManager::removeAssetBundle(const std::string& name) {
  if (auto removed = wrappers_.extract(name)) removed.mapped()->ClearAllAssetBundles();
}

void AssetBundleManager::StartDownload(AssetBundleWrapper& wrapper, DownloadPriority priority, bool onlyDownload) {
  const AssetBundleParams params = wrapper.GetDownloadParams();
  const bool isSync = priority == DownloadPriority::SYNC;
  const std::string name = engine::Unicode::Lower(params.BundleName);
  if (ConfigurationController::Instance().IsAssetBundlePacked(name, params.Version)) {
    if (onlyDownload || std::exchange(wrapper.isLoading_, true)) return;
    if (isSync)
      LoadPacked(params);
    else
      engine::Post([params] { Instance().LoadPacked(params); });
    return;
  }
  DownloadRequest request;
  request.AssetBundleInfo = params;
  request.DownloadOnly = onlyDownload;
  request.Priority = isSync ? DownloadPriority::OWNED : priority;
  request.Retries = 2;
  request.OnAssetBundleSuccess = {this, [this](const DownloadRequest& done, const BundlePtr& bundle) {
                                    if (bundle) Store(*done.AssetBundleInfo, bundle);
                                  }};
  DownloadManager::Instance().Enqueue(std::move(request));
}

void AssetBundleManager::LoadPacked(const AssetBundleParams& params) {
  if (BundlePtr bundle = engine::Bundle::Packed(params.BundleName))
    Store(params, bundle);
  else
    QJLogger::Log("loading streaming asset failed " + params.BundleName);
}

void AssetBundleManager::Store(const AssetBundleParams& params, const BundlePtr& bundle) {
  auto found = wrappers_.find(params.BundleName);
  if (found == wrappers_.end()) return bundle->Unload(true);  // nobody wants it any more
  const std::shared_ptr<AssetBundleWrapper> wrapper = found->second;
  wrapper->AddBundle(params.Version, bundle);
  AssetController::Instance().OnAssetDownloaded(*wrapper);
}
