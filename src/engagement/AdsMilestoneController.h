#pragma once
// Rewards for a number of watched ads.

#include "foundation/AbstractController.h"

class AdsMilestoneController : public AbstractController<AdsMilestoneController> {};
