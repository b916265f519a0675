#pragma once
// What the store offers.

#include "foundation/AbstractController.h"

class StoreController : public AbstractController<StoreController> {};
