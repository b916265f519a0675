#pragma once
// Steps around the invitation of friends. They run as soon as they are submitted.

#include "actions/IAction.h"

// Over the result of a game in which somebody has worn what the player can get for a friend: tells him so.
namespace ActionShowInviteFriendsButtonOnResultScreen {
ActionPtr Create();
}
bool IsInvitedOnResult();  // also a moment before it is shown
// A guest has met an account of his own on the way into the social network, and has taken it, or not.
namespace ActionOnFbConnect {
ActionPtr Create(bool success);
}
// ---- The lobby's button
namespace ActionUpdateInviteFriendButton {
ActionPtr Create();  // its badge: rewards that wait
}
namespace ActionUpdateInviteLobbyBtn {
ActionPtr Create();  // whether it is there, and what its tooltip says
}
