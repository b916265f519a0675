// The hat trick at each of its moments.

#include "actions/ActionController.h"
#include "app/Preview.h"
#include "engine/World.h"
#include "minigames/HatTrickController.h"
#include "player/UserController.h"
#include "popups/PopupSteps.h"

namespace {

constexpr double kUntilPick = 11;  // s

void Open() { Run(ActionShowPopup::Create(POPUPS.HAT_TRICK_POPUP)); }

const Example kAll[] = {
    {"HatTrickPopup", Open, 1.5},
    {"HatTrickPopup-shuffle", Open, 6.2},
    {"HatTrickPopup-pick", Open, kUntilPick},
    {"HatTrickPopup-gold",
     [] {
       UserController::GetCurrentUser()->hatTrickUserRewardDto.nextFreeRewardRemainingTime = 18'720'000;
       HatTrickController::Instance().OnUserGetResponse();
       Open();
     },
     kUntilPick},
    {"HatTrickPopup-won",
     [] {
       Open();
       engine::World::Current().Step(kUntilPick);
       HatTrickUserRewardDto played = HatTrickController::Instance().Turn();
       played.collectedReward = played.reward.at(1);
       HatTrickController::Instance().setCollectReward(std::move(played));
     },
     3},
};

}  // namespace
