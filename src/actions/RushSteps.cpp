#include "actions/RushSteps.h"

#include "actions/AbstractAction.h"

ActionPtr ActionUpdateAllScores::Create(bool animate, bool isQueueable) {
  return Step("ActionUpdateAllScores", {.isQueueable = isQueueable}, [] {});
}

ActionPtr ActionUpdateAllRanks::Create(bool isQueueable) {
  return Step("ActionUpdateAllRanks", {.isQueueable = isQueueable}, [] {});
}
