#pragma once
// Steps of the mini event. They run as soon as they are submitted, where nothing else is said, and change only popups
// that are there: each draws itself anew as it is shown.

#include <functional>

#include "actions/IAction.h"

// Opens what is due: the vault, or its promotion.
namespace ActionShowMiniEventsUI {
ActionPtr Create();
}

// ---- The vault
namespace ActionMiniEventsReinit {
ActionPtr Create();  // the event has changed
}
namespace ActionUpdateMiniEventMilestone {
ActionPtr Create();  // keys or milestones have; also for the lobby, where the keys fly to the button
}
namespace ActionMiniEventUpdateAds {
ActionPtr Create();  // there are films, or none
}
namespace ActionMiniEventAdRewarded {
ActionPtr Create();  // keys are doubled, or no more
}
namespace ActionMiniEventBonusAdRewarded {
ActionPtr Create();
}
namespace ActionMiniEventsLocalizeTaskName {
ActionPtr Create(int taskIndex);  // of the language, in the names of tasks
}
namespace ActionMiniEventsBuyCashBoost {
ActionPtr Create();  // or offers the cash for it
}
// From the milestone that was just taken.
namespace ActionMiniEventsFlyReward {
ActionPtr Create(std::int64_t coins, std::int64_t cash);
}

// ---- Busy signs on buttons
namespace ActionMiniEventsMilestoneCollectSpinnerSet {
ActionPtr Create(bool show);
}
namespace ActionMiniEventsChestCollectSpinnerSet {
ActionPtr Create(bool show);
}
namespace ActionMiniEventsCashBoostSpinnerSet {
ActionPtr Create(bool show);
}
namespace ActionMiniEventsSetRetrySpinner {
ActionPtr Create(bool show);
}
namespace ActionMiniEventsSetRetryState {
ActionPtr Create();  // the vault asks to try again, the promotion shows its button again
}

// ---- The promotion
namespace ActionUpdateMiniEventPromoPopup {
ActionPtr Create();  // in its turn
}

// ---- The lobby
namespace ActionMiniEventsAssetLoad {
ActionPtr Create();  // its button can come
}
namespace ActionHandleMiniEventsRedDot {
ActionPtr Create(int greenCount, int redCount);
}

// ---- Rewards of an earlier event
namespace ActionMiniEventsShowUncollectedRewards {
ActionPtr Create();
}
namespace ActionGenericRewardSpinner {
ActionPtr Create(bool isEnabled);
}
namespace ActionMiniEventsFlyUncollectedReward {
ActionPtr Create(std::int64_t coins, std::int64_t cash, std::function<void()> then);
}

// ---- The table: the keys fly to a seat. Those that were found on the board wait for their turn.
namespace ActionMiniEventsAnimateKey {
ActionPtr Create(int keyCounts, int playerIndex, bool isQueueable);
}
