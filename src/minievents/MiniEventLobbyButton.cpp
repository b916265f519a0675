#include "minievents/MiniEventLobbyButton.h"

#include "engine/Entity.h"
#include "engine/Label.h"
#include "foundation/Telemetry.h"
#include "lobby/FeatureNotifComponent.h"
#include "minievents/MiniEventController.h"
#include "minievents/MiniEventSteps.h"
#include "popups/Taps.h"
#include "tutorials/LobbyFtueController.h"

COMPONENT(MiniEventLobbyButton)

void MiniEventLobbyButton::updateButtonState() {
  const MiniEventController& controller = MiniEventController::Instance();
  const MiniEventsData* event = controller.MiniEventsData();
  if (!event) return entity().SetActive(false);
  if (std::exchange(currentState_, event->state) != event->state) {
    constexpr const char* kNames[] = {"Buffer", "Promotion", "Started", "Ended"};
    const auto state = static_cast<std::size_t>(event->state);
    Telemetry::CountV2({"button_state", 1, "mini_events", event->isUnlocked ? "True" : "False", event->eventId,
                        state < std::size(kNames) ? kNames[state] : ""});
  }
  const bool isAnnounced =
      event->state == MiniEventsState::Promotion && ShowTimeTo("START_TIMER_TOKEN", event->startTime);
  if (!isAnnounced && !(controller.HasLobbyButton() && ShowTimeTo("END_TIMER_TOKEN", event->endTime)))
    entity().SetActive(false);
}

void MiniEventLobbyButton::onEventButtonClicked() {
  const MiniEventController& controller = MiniEventController::Instance();
  if (const MiniEventsData* event = controller.MiniEventsData())
    Telemetry::CountV2({"button", 1, "mini_events", "lobby_button", event->eventId, "",
                        LobbyFtueController::Instance().getButtonTrackingForFeature(PawnmereFeature::MINI_EVENT)});
  Taps::Click();
  if (Taps::IsOffline()) return;
  controller.MarkMiniEventVisited();
  controller.CheckAndShowLobbyButtonNotif();
  Run(ActionShowMiniEventsUI::Create());
}
