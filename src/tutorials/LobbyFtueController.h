#pragma once
// Shows new players around the lobby, one feature after the other.

#include "foundation/AbstractController.h"
#include "foundation/Enums.h"

class LobbyFtueController : public AbstractController<LobbyFtueController> {
 public:
  bool canShowFeatureIcon(PawnmereFeature) const { return true; }
  bool IsFeatureNotificationDisabled() const { return true; }  // by this tutorial: badges may come and go
  void markVisited(PawnmereFeature) {}                         // the player has opened it
  std::string getButtonTrackingForFeature(PawnmereFeature) const { return ""; }
};
