// The bonus of the day as it is collected, and while one waits for the next.

#include "actions/ActionController.h"
#include "app/Preview.h"
#include "config/ExperimentController.h"
#include "lobby/PopupSteps.h"
#include "minigames/DailyBonusController.h"

namespace {

void Open(int variant) {
  ExperimentController::Instance().AddExperiment(ExperimentController::ExperimentNames::DARU_PROGRESSIVE_DAILY_BONUS, variant);
  DailyBonusController::Instance().ShowDailyBonusPopup();
}
void Wait(int variant) {
  DailyBonusController::Instance().BeginShowing();
  Open(variant);
}

const Example kAll[] = {
    {"dailyProgressiveBonusNew", [] { Open(2); }},
    {"dailyProgressiveBonusNew-wait", [] { Wait(2); }},
    {"LoginBonus", [] { Open(1); }},
    {"LoginBonus-wait", [] { Wait(1); }},
};

}  // namespace
