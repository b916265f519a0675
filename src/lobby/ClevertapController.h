#pragma once
// The campaign that the player belongs to, for this run.

#include <optional>

#include "actions/ActionController.h"
#include "lobby/ClevertapCohortData.h"
#include "lobby/LobbySteps.h"

class ClevertapController : public AbstractController<ClevertapController> {
 public:
  std::optional<::ClevertapCohortData> ClevertapCohortData;
  void SetClevertapData(::ClevertapCohortData data) { ClevertapCohortData = std::move(data); }
  // In the lobby, once it has the player.
  void ShowClevertapButton() {
    ActionController::Instance().QueueActionToRunOnUserLoad(ActionShowClevertapButton::Create());
  }
};
