#pragma once
// The shared helpers, all in the namespace Utils. Headers that need one subject include its own file.

#include "foundation/Clock.h"
#include "foundation/EngineExtension.h"
#include "foundation/Feedback.h"
#include "foundation/Identity.h"
#include "foundation/Names.h"
#include "foundation/NextDice.h"
#include "foundation/Numbers.h"
#include "foundation/Texts.h"
