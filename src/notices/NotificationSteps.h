#pragma once
// Steps of the slide-in notices.

#include <memory>

#include "actions/IAction.h"

struct FriendNotificationInfo;

// Shows a notice, if it is still worth it by then; else the next one.
namespace ShowInGameNotificationAction {
ActionPtr Create(std::shared_ptr<const FriendNotificationInfo> info);
}

// Covers the lobby while an accepted invitation leads to its table, for so many seconds at most.
namespace ActionShowInviteLoadingLayer {
ActionPtr Create(int timer);
}
