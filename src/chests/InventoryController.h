#pragma once
// The dice, frames, emojis and boards that the player owns, and those in use.

#include "foundation/AbstractController.h"

class InventoryController : public AbstractController<InventoryController> {};
