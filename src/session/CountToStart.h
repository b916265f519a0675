#pragma once

#include "engine/Object.h"
#include "engine/Routine.h"

class QJLanguageSupport;

// After the time in which players are looked for, the heading counts down to the start of the game. Private tables have
// no such times. To be started on the layer that shows it.
engine::Routine CountToStart(engine::Ref<QJLanguageSupport> heading);
