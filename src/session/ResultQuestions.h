#pragma once
// What the result of a game asks of the features around it, and tells them. The app fills in what there is; until then
// nobody has friends to make, and no videos, chests or piggy banks.

#include <functional>
#include <string>

#include "engine/Service.h"
#include "foundation/Question.h"

struct WinMeta;

struct ResultQuestions : QuestionSheet {
  // ---- Friends, by their ids
  Question<bool()> isAddFriendOn{"isAddFriendOn"};
  Question<bool()> isAddFriendNudgeDue{"isAddFriendNudgeDue"};  // it was shown a few times at most
  Question<void()> countAddFriendNudge{"countAddFriendNudge"};
  Question<bool(const std::string& pid)> isFriend{"isFriend"};
  Question<void(const std::string& pid, const std::string& instanceId)> askForFriendship{"askForFriendship"};
  Question<void(const WinMeta&)> showInviteFriendsButton{"showInviteFriendsButton"};

  // ---- The player's things
  Question<bool()> isChestFeaturePresent{"isChestFeaturePresent"};
  Question<void(const std::string& chestType)> onChestShown{"onChestShown"};  // for the tutorial of chests

  // ---- Around it
  Question<void()> hideQuickChatPopup{"hideQuickChatPopup"};
  std::string shareLink = "pawnmere://invite?r=";         // for a player without a link of his own
  Question<void()> setReferralLinks{"setReferralLinks"};  // he has one the next time
};

inline ResultQuestions& AskResults() { return engine::The<ResultQuestions>(); }
