#pragma once
// Ads: when one is due, and what it earns.

#include "foundation/AbstractController.h"

class AdsController : public AbstractController<AdsController> {};
