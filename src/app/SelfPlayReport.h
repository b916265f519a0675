#pragma once
#include "app/Options.h"

// Plays as many games as it is told and prints a line for each. Returns the exit code: 1 when one was not sound.
int ReportSelfPlay(const Options& options);
