#pragma once
// Steps for gifts between players.

#include "actions/IAction.h"

namespace ActionEnableGift {
ActionPtr Create(bool enable);
}
namespace ActionSetLastRecievedGift {
ActionPtr Create();
}
