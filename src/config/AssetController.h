#pragma once
// Brings features the asset bundles that they show, the more important ones first, and tells when one is there.

#include "config/AssetBundleManager.h"
#include "config/ThemeRecords.h"
#include "engine/Bundle.h"
#include "engine/Routine.h"

struct BoardInfo;
struct DiceInfo;
struct FrameInfo;

class AssetController : public AbstractController<AssetController> {
 public:
  using BundlePtr = AssetBundleManager::BundlePtr;

  // ---- What is there
  BundlePtr GetAssetBundle(const std::string& bundleName) const;  // none while it isn't loaded; fetches nothing
  engine::Pending<BundlePtr> GetAssetBundleAsync(std::string bundleName);  // waits for it, up to 21 s
  bool AreAssetBundlesPresent(const std::vector<std::string>& bundleNames) const;
  engine::Event<const std::string&, const std::string&> OnAssetBundleLoaded;  // its type and its name

  // ---- What has the name of its bundle: a picture, or the look of an event or a season. None while that isn't there.
  template <class T>
  std::optional<T> GetThemeAssets(const std::string& bundleName) const {
    const BundlePtr bundle = GetAssetBundle(bundleName);
    return bundle ? bundle->Load<T>(bundleName) : std::nullopt;
  }

  // ---- Quest events: the one that runs, and the one that is announced
  // Its own look and those of its rewards are there. Fetches the first one if it isn't.
  bool AreCurrentEventAssetsAvailable() const;
  bool AreFutureEventAssetsAvailable() const;
  // For telemetry: "config" without an event, the bundle and version of its look, "rewards" or "none".
  std::string GetCurrentEventAssetsUnavailable() const;
  std::string GetFutureEventAssetsUnavailable() const;
  // None while they aren't there. On the disk the bundle takes the place of the last event's.
  std::optional<EventAssetConfig> GetEventAssets(const std::string& eventId);

  // ---- What a player may need soon, one thing each frame. Nothing without a player.
  void CheckAndDownloadInventoryAssets();  // what he has in use, then the catalogues
  void CheckAndDownloadGiftAssets();
  void CheckAndDownloadStoreAssets();
  void CheckAndDownloadAssets(ConfigType catalogue);  // of one that was renewed

  // ---- What is shown now
  void DownloadDiceAssetOnDemand(const DiceInfo& dice);
  void DownloadFrameAssetOnDemand(const FrameInfo& frame);
  void DownloadBoardPictureOnDemand(const BoardInfo& board);
  void LoadPackedDicePicture(const DiceInfo& dice);  // one that comes with the app
  // Keeps the board in use alone in memory. Gives the name of its bundle while that is on its way.
  std::string CheckAndDownloadBoard();

  void ClearCache();                                         // on the disk
  void OnAssetDownloaded(const AssetBundleWrapper& bundle);  // one has come

 private:
  struct Request;
  using Requests = std::vector<Request>;
  // Of one catalogue, as it is when its turn comes.
  using Catalogue = Requests (*)();
  static Requests EquippedDice(), EquippedFrame(), Dice(), DicePictures(), Frames(), Emojis(), EmojiPacks(), Gifts(),
      StoreArt(), Boards();

  void KeepOnly(const std::string& eventBundle) const;
  engine::Routine DownloadOneByOne(std::vector<Catalogue> catalogues);
  engine::Routine WaitFor(std::string bundleName, engine::Pending<BundlePtr> result);

  std::map<std::string, EventAssetConfig> eventAssetConfig_;  // by event
};
extern template void AbstractController<AssetController>::Make();
