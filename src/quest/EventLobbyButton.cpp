#include "quest/EventLobbyButton.h"

#include "config/ExperimentController.h"
#include "engine/Label.h"
#include "foundation/Telemetry.h"
#include "lobby/FeatureNotifComponent.h"
#include "quest/QuestController.h"

COMPONENT(EventLobbyButton)

void EventLobbyButton::OnEnable() {
  constexpr int kGlows = 3;
  EventButton::OnEnable();
  glow_->MoveToFirst();
  glow_->SetActive(Variant(ExperimentNames::DARU_EVENT_UNLOCK) == kGlows);
}

void EventLobbyButton::Tick() {
  using enum QuestEventState;
  const QuestController& quest = QuestController::Instance();
  const DaruEvent* event = quest.GetEventData();
  const QuestEventState state = event ? event->GetEventState() : UNDEFINED;
  const bool isOver = state == UNDEFINED || state == EVENT_END;
  if (std::exchange(eventState_, state) != state)
    Telemetry::Count({"debug", 1, "event_icon_visible", quest.GetEventId(), isOver ? "false" : "true"});
  if (isOver) return entity().SetActive(false);
  lock_->SetActive(state == NOT_ELIGIBLE || state == PROMOTION_STAGE);
  if (state == NOT_ELIGIBLE) return ShowText("MODE_UNLOCK", fmt::format("{}", quest.QuestUnlockLevel));
  const DaruEventConfig& config = event->Config();
  if (!ShowTimeTo("START_TIMER_TOKEN", config.start_date)) ShowTimeTo("END_TIMER_TOKEN", config.end_date);
}
