#include "challenges/EventLobbyButton.h"

#include "engine/Entity.h"
#include "engine/Label.h"
#include "lobby/FeatureNotifComponent.h"

COMPONENT(EventLobbyButton)

void EventLobbyButton::SetTimes(std::int64_t startTime, std::int64_t endTime) {
  startTime_ = startTime;
  endTime_ = endTime;
}

void EventLobbyButton::Tick() {
  if (!ShowTimeTo("START_TIMER_TOKEN", startTime_) && !ShowTimeTo("END_TIMER_TOKEN", endTime_))
    entity().SetActive(false);
}
