#pragma once
// The game of the three hats.

#include "foundation/AbstractController.h"

class HatTrickController : public AbstractController<HatTrickController> {};
