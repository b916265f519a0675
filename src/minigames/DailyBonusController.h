#pragma once
// The bonus for coming back every day.

#include "foundation/AbstractController.h"

class DailyBonusController : public AbstractController<DailyBonusController> {};
