#pragma once
// The program from start to end.

#include "app/Options.h"

// Returns the exit code.
int RunApp(const Options& options);
