#pragma once
// Shows new players around the inventory.

#include "foundation/AbstractController.h"

class InventoryFtueController : public AbstractController<InventoryFtueController> {};
