#pragma once
// The achievements of the player.

#include "foundation/AbstractController.h"

class AchievementController : public AbstractController<AchievementController> {};
