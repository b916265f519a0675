#pragma once
// Today's deals of the store.

#include "foundation/AbstractController.h"

class StoreDailyDealsController : public AbstractController<StoreDailyDealsController> {};
