#pragma once
// Steps that show the quest. They run as soon as they are submitted.

#include <string>

#include "actions/IAction.h"
#include "quest/QuestRecords.h"

// ---- The island. It slides in from the side and out again; while it does, another call is dropped.
namespace ActionShowQuestPopup {
ActionPtr Create();
}
namespace ActionHideQuestPopup {
ActionPtr Create();
}
// An answer of the quest's servers has come: questions and rewards that wait for it close, and the island shows what is
// held now.
namespace ActionUpdateEventUI {
ActionPtr Create();
}
// The same for the island alone, as other answers bring news of it.
namespace ActionRefreshQuestPopup {
ActionPtr Create();
}

// ---- What opens above it
// All that can be had of a day, or what an event that is over still owes.
namespace ActionShowEventRewardPopup {
ActionPtr Create(const std::string& eventId, int mileId);
ActionPtr Create(const QuestRewards& rewards);
}  // namespace ActionShowEventRewardPopup
// Asks before a task is skipped, or with the task "0" a day opened; or tells that there is too little cash.
namespace ActionShowSkipPopup {
ActionPtr Create(SkipPopupType popupType, const std::string& eventId, int mileStoneId, const std::string& taskId,
                 std::int64_t skipBtnAmount, QuestWalletType walletType);
}

// ---- Around it
// The lobby's counters, which a reward has brought above the popups, go back at once.
namespace ActionForceStopQuestAnim {
ActionPtr Create();
}
// Where a task is done.
namespace ActionQuestCta {
ActionPtr Create(const std::string& ctaType, GameType gameType, RuleType ruleType);
}
// The lobby's button; a negative count stays as it is.
namespace ActionUpdateEventLobbyBtn {
ActionPtr Create(int greenCount, int redCount);
}
// A toast with the progress of a task.
namespace ActionShowQuestNotif {
ActionPtr Create(const std::string& eventId, int mileNum, const std::string& taskId, int progress);
}
