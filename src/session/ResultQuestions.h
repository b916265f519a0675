#pragma once
// What the result of a game asks of the features around it, and tells them. The app fills in what there is; until then
// nobody has friends to make, and no videos, chests or piggy banks.

#include <functional>
#include <string>

#include "engine/Event.h"
#include "engine/Service.h"

struct WinMeta;

struct ResultQuestions : engine::System {
  // ---- Friends, by their ids
  std::function<bool()> isAddFriendOn = [] { return false; };
  std::function<bool()> isAddFriendNudgeDue = [] { return false; };  // it was shown a few times at most
  std::function<void()> countAddFriendNudge = [] {};
  std::function<bool(const std::string& pid)> isFriend = [](auto&) { return false; };
  std::function<void(const std::string& pid, const std::string& instanceId)> askForFriendship = [](auto&, auto&) {};
  engine::Event<const std::string&> OnFriendReqAccept;
  std::function<void(const WinMeta&)> showInviteFriendsButton = [](auto&) {};

  // ---- The player's things
  std::function<bool()> isRewardedVideoAvailable = [] { return false; };
  std::function<bool()> isChestFeaturePresent = [] { return false; };
  std::function<void(const std::string& chestType)> onChestShown = [](auto&) {};  // for the tutorial of chests
  std::function<bool()> isPiggyFeaturePresent = [] { return false; };
  std::function<bool()> isPiggyBankTurnedOn = [] { return false; };

  // ---- Around it
  std::function<bool()> isDayZeroUser = [] { return false; };
  std::function<void()> hideQuickChatPopup = [] {};
  std::string shareLink = "pawnmere://invite?r=";  // for a player without a link of his own
  std::function<void()> setReferralLinks = [] {};  // he has one the next time
  std::function<void(const std::string& place)> sendWinResultShare = [](auto&) {};
};

inline ResultQuestions& AskResults() { return engine::The<ResultQuestions>(); }
