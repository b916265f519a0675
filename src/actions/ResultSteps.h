#pragma once
// Steps for the end of a game and the next one.

#include <cstdint>
#include <string>
#include <vector>

#include "actions/AbstractAction.h"
#include "foundation/Enums.h"
#include "protocol/WinMeta.h"

class ActionShowGameResultPopup : public AbstractAction {
 public:
  // The timer is that of a rematch, in seconds.
  static ActionPtr Create(const WinMeta& meta, bool isRushMode, bool isGameOver, bool isRematchAvailable,
                          std::int64_t timer, bool justToRefresh);
  ActionShowGameResultPopup(const WinMeta& meta, bool isRushMode, bool isGameOver, bool isRematchAvailable,
                            std::int64_t timer, bool justToRefresh);

  void Start() override;
  // While others play on, only some results are shown.
  bool canShowResultPopup() const;

  bool leadsToLobby = false;  // who only looks at it, instead of into the next game

 private:
  void Show();
  void ShowResultPopup();
  void ShowTeamResultPopup();

  WinMeta ResultMeta;
  bool IsRushMode, IsGameOver, IsRematchAvailable;
  std::int64_t rematchEnds_;  // in seconds since 1970; the result may have to wait
  bool JustToRefresh, IsFirstBotRoom;
};

namespace ActionHideGameResultPopup {
ActionPtr Create();
}

// The result may wait until the player has taken the reward of a finished achievement.
namespace ActionStartInGameProgressionAndResultAnimation {
ActionPtr Create(const ActionPtr& actionToRunAfterClaim, bool isQueuable);
}

namespace ActionShowRematchPopup {
ActionPtr Create(const std::vector<std::string>& pids, bool isHost, int autoStartCountDown);  // seconds
ActionPtr Create();  // raises the one that is open
}  // namespace ActionShowRematchPopup

namespace ActionUpdateRematchStatus {
ActionPtr Create(const std::string& pid, RematchStatus status, int autoStartCountDown);
}
