#pragma once
// What the game session asks of the features around it, and tells them. The app fills in what there is; until then
// nobody owns anything, and notices go nowhere.

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Service.h"
#include "foundation/Enums.h"
#include "foundation/Question.h"
#include "protocol/WinMeta.h"

struct FeatureQuestions : QuestionSheet {
  // ---- The player's things
  // What the player gets for the next friend who joins: the kind of thing ("dice"), its id and the pack with it.
  struct ReferralReward {
    std::string Kind, AssetId, PackId;
  };
  Question<ReferralReward()> referralReward{"referralReward"};

  // ---- Leagues
  Question<void()> onGameStartedForLeagues{"onGameStartedForLeagues"};
  Question<void()> forgetLeaguePoints{"forgetLeaguePoints"};  // a game has changed them
  Question<void()> retryLeagues{"retryLeagues"};

  // ---- Around the game
  Question<void(const WinMeta& results)> showInviteFriendsButton{"showInviteFriendsButton"};
  Question<void()> endNotificationProcessing{"endNotificationProcessing"};  // of the one that has led to a game
  Question<void()> showNoLeaguesRewardNotice{"showNoLeaguesRewardNotice"};
};

inline FeatureQuestions& AskFeatures() { return engine::The<FeatureQuestions>(); }
