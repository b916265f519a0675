#pragma once
// The ways into a game: steps that open the popups in which it is chosen. They run as soon as they are submitted.

#include <cstdint>
#include <string>

#include "actions/IAction.h"
#include "foundation/Enums.h"

namespace ActionShowOnlineGamePopup {

struct Options {
  bool showInvite = false;         // offers a table with friends, too
  bool autoStart = false;          // begins the game without showing the popup
  bool isSkippedTutorial = false;  // goes straight on from the first game
  bool showCloseButton = true;
  int selectedPawnInd = -1;     // of PawnColorDict; -1 for none
  std::int64_t betAmount = -1;  // -1 for none
};
// Without a type of game, the player chooses his table, bet and all, from the cards of the boards.
ActionPtr Create(RuleType ruleType, GameType gameType, const Options& options = {});
ActionPtr CreateOnline(GameType gameType, RuleType ruleType);
// For that friend, or for nobody yet. Who has the video chat is offered it there.
ActionPtr CreatePrivate(const std::string& pid, RuleType ruleType);
ActionPtr CreatePrivateWithVideoEnabled(const std::string& pid, RuleType ruleType, bool videoEnabled);
ActionPtr CreateOffline();  // against the computer

}  // namespace ActionShowOnlineGamePopup

// Takes the busy signs from the popups when a game does not come.
namespace ActionResetBetSelectPopup {
ActionPtr Create();
}

// A popup above the lobby borrows its coins and cash.
enum class PopupRequiresHud { NONE, THEMED_BOARD, NEW_PRIVATE_TABLE };
namespace ActionThemedLobbyHudSet {
ActionPtr Create(bool showHud, PopupRequiresHud popup);
}
