#pragma once

#include "foundation/Questions.h"

namespace Debug {

// A build for developers, which shows their tools.
inline bool isDebugBuild() { return Ask().isDebugBuild(); }

}  // namespace Debug
