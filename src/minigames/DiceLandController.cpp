#include "minigames/DiceLandController.h"

#include "startup/UserController.h"

bool DiceLandController::IsLevelEligible() const { return diceLandData && TheUser().Level() >= diceLandData->minLevel; }
