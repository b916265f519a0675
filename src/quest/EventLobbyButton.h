#pragma once
// The way into the quest.

#include "foundation/Enums.h"
#include "lobby/EventButton.h"

class EventLobbyButton : public EventButton {
 protected:
  void OnEnable() override;
  void Tick() override;

 private:
  QuestEventState eventState_ = QuestEventState::UNDEFINED;  // the last one that was counted
  engine::Ref<engine::Entity> lock_;                         // until the event has begun
  engine::Ref<engine::Entity> glow_;                         // for those who take part in that trial

  FIELDS(lock_, glow_)
};
