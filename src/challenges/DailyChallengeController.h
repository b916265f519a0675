#pragma once
// Today's tasks.

#include "foundation/AbstractController.h"

class DailyChallengeController : public AbstractController<DailyChallengeController> {};
