#pragma once
// The boards on which players are compared.

#include "foundation/AbstractController.h"

class LeaderboardController : public AbstractController<LeaderboardController> {};
