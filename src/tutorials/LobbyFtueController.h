#pragma once
// Shows new players around the lobby, one feature after the other. The server says which ones are still to be visited;
// the button of the first that has something to offer wears a hint until it is tapped.

#include <string>
#include <vector>

#include "engine/Event.h"
#include "foundation/AbstractController.h"
#include "foundation/Enums.h"

namespace engine {
class Json;
}

class LobbyFtueController : public AbstractController<LobbyFtueController> {
 public:
  void Deserialize(const engine::Json& data);  // its part of the player's document

  // ---- The feature that it points at. It stays so after the visit, until its popup closes; then the next one comes.
  void SetFeatureInVisit();
  PawnmereFeature getFeatureInVisit() const { return m_featureInVisit; }
  static bool CanShowFtueFor(PawnmereFeature feature);
  void markVisited(PawnmereFeature feature);  // the player has opened it
  void OnPopupClose(PawnmereFeature feature);
  std::string getButtonTrackingForFeature(PawnmereFeature feature) const;  // "with_ftue", or nothing
  engine::Event<PawnmereFeature> m_OnFtueStateUpdate;                      // whose hint is shown; NONE for no one's

  // ---- Meanwhile the lobby may be calmer
  bool canShowFeatureIcon(PawnmereFeature feature) const;
  bool IsFeatureNotificationDisabled() const;  // by this tutorial: badges may come and go

 private:
  bool IsCalm() const { return m_disableLowPriorityItems && !m_pendingFeatures.empty(); }

  std::vector<PawnmereFeature> m_pendingFeatures;  // in the order of the server
  bool m_disableLowPriorityItems = false;
  PawnmereFeature m_featureInVisit = PawnmereFeature::NONE;
};
