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
#include "foundation/Question.h"
#include "protocol/WinMeta.h"

namespace engine {
class Entity;
}

struct FeatureQuestions : QuestionSheet {
  // ---- The player's things
  Question<void()> refreshEmojis{"refreshEmojis"};  // one was bought at the table
  // What the player gets for the next friend who joins: the kind of thing ("dice"), its id and the pack with it.
  struct ReferralReward {
    std::string Kind, AssetId, PackId;
  };
  Question<ReferralReward()> referralReward{"referralReward"};

  // ---- Leagues
  Question<void()> onGameStartedForLeagues{"onGameStartedForLeagues"};
  Question<void()> forgetLeaguePoints{"forgetLeaguePoints"};  // a game has changed them
  Question<void()> retryLeagues{"retryLeagues"};

  // ---- At the table
  Question<bool()> openChat{"openChat"};  // false when there is none
  Question<engine::Ref<engine::Entity>()> chatPopup{"chatPopup"};
  struct ChatMessage {
    std::string text, userName;
    int source = 0, playerIndex = -1;
  };
  Question<void(const ChatMessage& message)> addChatMessage{"addChatMessage"};
  Question<void(bool shown)> showEmojis{"showEmojis"};  // to choose from
  Question<void()> arrangeEmojis{"arrangeEmojis"};
  Question<void(int playerIndex)> showGifts{"showGifts"};  // for that player

  // ---- Around the game
  Question<void()> hideQuickChatPopup{"hideQuickChatPopup"};
  Question<void(const WinMeta& results)> showInviteFriendsButton{"showInviteFriendsButton"};
  Question<void()> endNotificationProcessing{"endNotificationProcessing"};  // of the one that has led to a game
  Question<void()> resetChat{"resetChat"};
  Question<void()> reinitializeChat{"reinitializeChat"};  // among those who are left
  Question<void()> resetGifts{"resetGifts"};
  Question<void(const std::string& giftId, const std::string& from, const std::string& to)> animateGift{"animateGift"};
  Question<void()> showNoLeaguesRewardNotice{"showNoLeaguesRewardNotice"};
};

inline FeatureQuestions& AskFeatures() { return engine::The<FeatureQuestions>(); }
