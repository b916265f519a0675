#pragma once
// Steps that show what is new of friends. They run as soon as they are submitted; where their popup is closed, it has
// all of it when it opens.

#include <string>

#include "actions/IAction.h"

enum class PlayerStatus;

// A friend has come, gone, or begun a game.
namespace ActionOnFriendStatusChange {
ActionPtr Create(const std::string& pid, PlayerStatus newStatus, PlayerStatus oldStatus);
}
// He has sat down at this table, or left it.
namespace ActionUpdateFriendsCard {
ActionPtr Create(const std::string& pid);
}
// All that is known of them has come, or one was added.
namespace ActionOnFriendListUpdate {
ActionPtr Create();
}
