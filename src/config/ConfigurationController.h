#pragma once
// Holds the configurations of the app. Some come with the app alone; others can also be renewed by a download, and the
// newest one that could be read is in use.

#include <set>

#include "config/BaseConfiguration.h"
#include "config/Catalogues.h"
#include "config/CountriesConfiguration.h"
#include "config/LuckyKeyConfigurations.h"
#include "config/PlayerLevelsConfig.h"
#include "config/SmallConfigurations.h"
#include "foundation/AbstractController.h"
#include "foundation/Enums.h"
#include "rules/GameConfigurations.h"

struct AnnouncedConfigVersions;
struct DownloadRequest;

namespace engine {
class Bundle;
}

class ConfigurationController : public AbstractController<ConfigurationController> {
 public:
  void PreloadConfigurations();  // once; the login comes after it
  void PostInitialization();     // once all that start with the app are there

  // ---- What there is. A missing one is empty. They change as a newer one comes, so ask each time.
  const ::BaseConfiguration& BaseConfiguration() const { return baseConfiguration_; }
  const ::DiceConfiguration& DiceConfiguration() const { return diceConfiguration_; }
  const ::FrameConfiguration& FrameConfiguration() const { return frameConfiguration_; }
  const ::EmojiConfiguration& EmojiConfiguration() const { return emojiConfiguration_; }
  const ::EmojiPackConfiguration& EmojiPackConfiguration() const { return emojiPackConfiguration_; }
  const ::BoardConfiguration& BoardConfiguration() const { return boardConfiguration_; }
  ::StoreConfiguration& StoreConfiguration() { return storeConfiguration_; }  // the store puts its offers in
  const ::GiftConfiguration& GiftConfiguration() const { return giftConfiguration_; }
  const ::WaitingLayerTipConfig& WaitingLayerTipConfig() const { return waitingLayerTipConfig_; }
  const ::FakeNameInGoldConfiguration& FakeNameInGoldConfiguration() const { return fakeNameInGoldConfiguration_; }

  const ::AppConfiguration& AppConfiguration() const { return appConfiguration_; }
  const ::GameRulesConfiguration& GameRulesConfiguration() const { return gameRulesConfiguration_; }
  const ::GameTypeConfiguration& GameTypeConfiguration() const { return gameTypeConfiguration_; }
  const ::PowerupsConfiguration& PowerupsConfiguration() const { return powerupsConfiguration_; }
  const ::AvatarConfiguration& AvatarConfiguration() const { return avatarConfiguration_; }
  const ::ViralConfiguration& ViralConfiguration() const { return viralConfiguration_; }
  const ::LuckyChestConfig& LuckyChestConfiguration() const { return luckyChestConfiguration_; }
  const PlayerLevelsConfig& LevelConfiguration() const { return levelConfiguration_; }
  CountriesConfiguration& GetCountriesConfiguration();  // who shows the list sorts it

  // ---- Renewal
  // Fetches those that the server has announced in another version than the one in use.
  void CheckAndDownloadConfigurations(const AnnouncedConfigVersions& versions);
  void CheckAndDownloadConfiguration(ConfigType type, const std::string& version);
  // Takes a version that has been downloaded into use; an empty one stands for the one that was in use last. One that
  // is in use already is only loaded again when it is forced.
  void LoadConfiguration(ConfigType type, const std::string& version, bool forced = false);
  void LoadConfigurationFromPackedFile(ConfigType type);
  engine::Event<ConfigType> OnConfigStatusUpdate;  // a downloaded one is in use
  std::string GetCurrentConfigVersion(ConfigType type) const;
  static const char* NameOf(ConfigType type);
  bool IsPackedConfigUpdated(ConfigType type) const;  // the app's own copy is the one in use

  // In place of the addresses of every base configuration, now and later; empty for none.
  void SetServerOverride(const std::string& address);
  void OverrideServer();  // by that one, or by the one that a developer has chosen

  // ---- Items
  void OnUserLoad();  // each player sees the items in his own order
  std::string GetAssetBundleName(const std::string& viewName, InventoryCardType type) const;   // of a pack's picture
  std::string GetAssetBundleName(const std::string& viewName, const std::string& type) const;  // "dice", "emojiPack"
  PurchaseInfo GetPurchaseInfo(const std::string& viewName, InventoryCardType type) const;
  // Whether the app has the bundle with it. Version 0 always comes from there.
  bool IsAssetBundlePacked(const std::string& bundleName, std::uint32_t version) const;

  // Makes products known to the purchase service, each id once in a run.
  void AddProductsToFetch(const ConfigObj& batch);

 private:
  struct Source;
  static const Source kSources[];
  static const Source* Find(ConfigType type);
  template <auto Member>
  static bool Take(ConfigurationController& all, engine::Bundle* bundle, const std::string& name);

  bool LoadDownloaded(const Source& source, const std::string& version);
  void OnConfigDownloadSuccess(const DownloadRequest& request);
  void LoadLevelConfiguration();

  ::BaseConfiguration baseConfiguration_;
  ::DiceConfiguration diceConfiguration_;
  ::FrameConfiguration frameConfiguration_;
  ::EmojiConfiguration emojiConfiguration_;
  ::EmojiPackConfiguration emojiPackConfiguration_;
  ::BoardConfiguration boardConfiguration_;
  ::StoreConfiguration storeConfiguration_;
  ::GiftConfiguration giftConfiguration_;
  ::WaitingLayerTipConfig waitingLayerTipConfig_;
  ::FakeNameInGoldConfiguration fakeNameInGoldConfiguration_;

  ::AppConfiguration appConfiguration_;
  ::GameRulesConfiguration gameRulesConfiguration_;
  ::GameTypeConfiguration gameTypeConfiguration_;
  ::PowerupsConfiguration powerupsConfiguration_;
  ::AvatarConfiguration avatarConfiguration_;
  ::ViralConfiguration viralConfiguration_;
  ::LuckyChestConfig luckyChestConfiguration_;
  PlayerLevelsConfig levelConfiguration_;
  std::optional<CountriesConfiguration> countriesConfiguration_;

  bool configPreloaded_ = false;
  std::set<ConfigType> loaded_;
  PackedBundles packedAssetBundles_;
  std::set<std::string> currentPayments_;
  std::string serverOverride_;
};
extern template void AbstractController<ConfigurationController>::Make();
