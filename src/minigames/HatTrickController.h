#pragma once
// The game of the three hats.

#include "foundation/AbstractController.h"

enum class HatTrickGameState { NEW, PAYMENT_PENDING, PAYMENT_DONE, FINISHED };

class HatTrickController : public AbstractController<HatTrickController> {
 public:
  bool isEligibleForFeature() const;
  void initializeHatTrickRewardObject();                                // from what the server told of the player
  HatTrickGameState currentHatTrickGameState = HatTrickGameState::NEW;  // which is when a free turn is due
};
extern template void AbstractController<HatTrickController>::Make();
