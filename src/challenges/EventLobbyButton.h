#pragma once
// The way into the quest.

#include "challenges/EventButton.h"

class EventLobbyButton : public EventButton {
 public:
  void SetTimes(std::int64_t startTime, std::int64_t endTime);  // ms since 1970

 protected:
  void Tick() override;

 private:
  std::int64_t startTime_ = 0, endTime_ = 0;
};
