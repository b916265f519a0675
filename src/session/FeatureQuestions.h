#pragma once
// What the game session asks of the features around it, and tells them. The app fills in what there is; until then
// nobody owns anything, and notices go nowhere.

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Object.h"
#include "engine/Service.h"
#include "foundation/Enums.h"
#include "protocol/WinMeta.h"

namespace engine {
class Entity;
}
struct InGameInvitePacket;
struct RematchRequestAckPacket;

struct FeatureQuestions : engine::System {
  // ---- The player's things
  std::function<std::string()> chestSlotStatus = [] { return std::string("0000"); };  // a digit for each slot
  std::function<void(const WinMeta& meta, const std::string& chestId)> addToChestSlot = [](auto&, auto&) {};
  std::function<void(std::int64_t amount)> incrementPiggyWallet = [](auto) {};
  std::function<void()> rememberPiggyBalance = [] {};
  std::function<void(const std::string& type, const std::string& id)> addToInventory = [](auto&, auto&) {};
  std::function<void(const std::string& type, const std::string& id)> equip = [](auto&, auto&) {};
  std::function<void()> refreshEmojis = [] {};  // one was bought at the table
  // What the player gets for the next friend who joins: the kind of thing ("dice"), its id and the pack with it.
  struct ReferralReward {
    std::string Kind, AssetId, PackId;
  };
  std::function<ReferralReward()> referralReward = [] { return ReferralReward(); };
  std::function<void(std::int64_t coins)> setRewardedAdCoins = [](auto) {};

  // ---- Events and leagues
  std::function<bool()> isMiniEventRunning = [] { return false; };
  std::function<void(int keys, int playerIndex, bool isQueueable)> showMiniEventKeys = [](int, int, bool) {};
  std::function<void(int progress)> addSeasonPassProgress = [](int) {};
  std::function<void(const std::string& taskId, int progress)> onQuestProgress = [](auto&, int) {};
  std::function<void(const std::string& pid, const std::string& taskId, int progress)> onAchievementProgress =
      [](auto&, auto&, int) {};
  std::function<void()> showAchievementProgression = [] {};
  std::function<void()> onGameStartedForLeagues = [] {};
  std::function<void()> forgetLeaguePoints = [] {};  // a game has changed them
  std::function<void()> retryLeagues = [] {};

  // ---- At the table
  std::function<bool()> openChat = [] { return false; };  // false when there is none
  std::function<engine::Ref<engine::Entity>()> chatPopup = [] { return nullptr; };
  struct ChatMessage {
    std::string text, userName;
    int source = 0, playerIndex = -1;
  };
  std::function<void(const ChatMessage& message)> addChatMessage = [](auto&) {};
  std::function<void(bool shown)> showEmojis = [](bool) {};  // to choose from
  std::function<void()> arrangeEmojis = [] {};
  std::function<void(int playerIndex)> showGifts = [](int) {};  // for that player
  std::function<void(const std::string& currency)> openStore = [](auto&) {};
  std::function<void(std::int64_t price)> showInsufficientCash = [](auto) {};   // for another roll
  std::function<std::string()> selectedPowerUp = [] { return std::string(); };  // its id
  std::function<void()> resetPowerUpSelection = [] {};                          // and hides what he chooses from
  std::function<void(bool isOn)> setAutoBotOfPowerUps = [](bool) {};            // the server plays for the player
  std::function<std::string()> collectionIcon = [] { return std::string(); };   // a sprite's name, once it is there
  std::function<void(const std::string& message, bool showStartingSoon)> showGameMessage = [](auto&, bool) {};
  std::function<bool()> isAchievementShown = [] { return false; };  // the dialogue about a finished one

  // ---- Around the game
  std::function<void()> onGameSceneStarted = [] {};  // for ads and downloads
  std::function<void()> flushTelemetry = [] {};
  using Properties = std::vector<std::pair<std::string, std::string>>;
  std::function<void(const char* event, const Properties& properties)> trackAttribution = [](auto, auto&) {};
  std::function<void()> endNotificationProcessing = [] {};  // of the one that has led to a game
  std::function<void()> resetMyStatusTimer = [] {};
  std::function<bool()> isRouterConnected = [] { return true; };
  std::function<void()> resetChat = [] {};
  std::function<void()> reinitializeChat = [] {};  // among those who are left
  std::function<void()> resetGifts = [] {};
  std::function<void(const std::string& giftId, const std::string& from, const std::string& to)> animateGift =
      [](auto&, auto&, auto&) {};
  std::function<void()> showNoLeaguesRewardNotice = [] {};
  std::function<void(const RematchRequestAckPacket&, std::function<void()> accept, std::function<void()> decline)>
      showRematchNotice = [](auto&, auto, auto) {};
  std::function<void(const InGameInvitePacket&)> showInviteNotice = [](auto&) {};
  std::function<void(std::int64_t price)> showInsufficientFunds = [](auto) {};
  std::function<void()> resetBetSelection = [] {};
  std::function<void()> showOnlineStartPopup = [] {};
  std::function<void(const std::vector<std::string>& dice)> chooseDice = [](auto&) {};
  std::function<void(int chestFor, const std::string& frame, int cash, int coins)> openFirstGameChest = [](int, auto&,
                                                                                                           int, int) {};
};

inline FeatureQuestions& AskFeatures() { return engine::The<FeatureQuestions>(); }
