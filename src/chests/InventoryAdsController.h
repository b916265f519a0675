#pragma once
// Things for the inventory that are earned by watching ads.

#include "foundation/AbstractController.h"

class InventoryAdsController : public AbstractController<InventoryAdsController> {};
