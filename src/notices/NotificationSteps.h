#pragma once
// Steps of the slide-in notices.

#include <memory>

#include "actions/IAction.h"

struct FriendNotificationInfo;

// Shows a notice, if it is still worth it by then; else the next one.
namespace ShowInGameNotificationAction {
ActionPtr Create(std::shared_ptr<const FriendNotificationInfo> info);
}
