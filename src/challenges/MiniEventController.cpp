#include "challenges/MiniEventController.h"

#include "foundation/Questions.h"
#include "player/UserController.h"

bool MiniEventController::IsFeatureEligible() const {
  return Ask().variant("pawnmere_mini_events") >= 1 && TheUser().Level() >= TheUser().miniEventsMinLevel;
}
