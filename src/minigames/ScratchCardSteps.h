#pragma once
// Steps of the scratch cards. They run as soon as they are submitted.

#include "actions/IAction.h"

// Whether he takes what he has won, or loses it to the thief.
namespace ActionAskToEndScratchRun {
ActionPtr Create();
}
