#pragma once
// What the board of the daily challenge shows, as long as it is there; it draws itself from the controller whenever it
// comes. All but the question for another task run as soon as they are submitted.

#include "actions/IAction.h"

// ---- Redrawing
namespace ActionDailyChallengeInit {
ActionPtr Create();  // all of it
}
namespace ActionDailyChallengeUpdateTask {
ActionPtr Create(int bucketId);
}
namespace ActionDailyChallengeUpdateMilestone {
ActionPtr Create();
}
namespace ActionDailyChallengeUpdateAds {
ActionPtr Create(bool adsAvailable);
}

// ---- What happens to a note
namespace ActionDailyChallengeTaskReward {
ActionPtr Create(int bucketId);  // it flies, and the note turns over
}
namespace ActionDailyChallengeNewTask {
ActionPtr Create(int bucketId);  // takes the place of the old one
}

// ---- Waiting
namespace ActionDailyChallengeTaskSpinnerSet {
ActionPtr Create(int bucketId, bool isEnabled);
}
namespace ActionDailyChallengeMilestoneSpinnerSet {
ActionPtr Create(bool isEnabled);
}

// Asks whether the player wants another task, in its turn, or tells him that he can't pay for it.
namespace ActionGetNextDailyChallengeTask {
ActionPtr Create(int bucketId, bool isRefresh);  // in place of one that is not done
}

// It is answered; one for another note stays.
namespace ActionDailyChallengeEndQuestion {
ActionPtr Create(int bucketId);
}

// The lobby's button counts anew what waits.
namespace ActionHandleDailyChallengeRedDot {
ActionPtr Create();
}
