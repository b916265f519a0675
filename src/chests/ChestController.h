#pragma once
// The chests that the player has, and the time that each takes to open.

#include "foundation/AbstractController.h"

class ChestController : public AbstractController<ChestController> {};
