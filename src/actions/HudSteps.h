#pragma once
// Steps that keep the controls around the board up to date.

#include <cstdint>

#include "actions/IAction.h"

namespace ActionUpdateInGameHud {
ActionPtr Create(std::int64_t coins, std::int64_t cash);
}
namespace ActionUpdateEnabledStateForStartButton {
ActionPtr Create();
}
