#pragma once
// Ads and the lobby after a game.

#include <string>

#include "actions/IAction.h"

// The film or the question for a review that is due at the next lobby: the review comes first. As a receipt tells it.
namespace ActionShowInterstitialAndReviewPopupOnLobbyLoad {
ActionPtr Create(bool isReviewDue, bool dontShowInterstitial);
}

// There may be another number of films: the lobby's buttons are asked anew.
namespace ActionUpdateVideoButton {
ActionPtr Create();
}
// The same for the button of their track.
namespace ActionUpdateAdsMilestoneButton {
ActionPtr Create();
}

// Offers what a film of the placement pays: to who has tapped for it, and by itself.
namespace ActionShowWatchAdsPopup {
ActionPtr Create(const std::string& placementId);
}
namespace ActionShowWatchAdsAutoPopup {
ActionPtr Create(const std::string& placementId);
}
