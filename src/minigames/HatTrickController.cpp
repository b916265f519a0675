#include "minigames/HatTrickController.h"

#include "foundation/Questions.h"
#include "player/UserController.h"

template void AbstractController<HatTrickController>::Make();

bool HatTrickController::isEligibleForFeature() const { return Ask().variant("pawnmere_hat_trick") > 1; }

void HatTrickController::initializeHatTrickRewardObject() {
  const HatTrickUserRewardDto& turn = TheUser().hatTrickUserRewardDto;
  const auto& times = UserController::Instance().TimeUtility;
  const std::int64_t sinceTold = -times.getFeatureTimeRemaining(LoadTimeFeatureName::USER_GET);
  if (turn.hasPaid && !turn.goldHatRewardCollected)
    currentHatTrickGameState = HatTrickGameState::PAYMENT_DONE;
  else if (turn.TimeToFreeTurn().value_or(0) <= sinceTold)
    currentHatTrickGameState = HatTrickGameState::NEW;
  else
    currentHatTrickGameState = HatTrickGameState::PAYMENT_PENDING;
}
