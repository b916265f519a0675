#pragma once
// The quest: an event of seven days with tasks and milestones.

#include <optional>
#include <string>

#include "config/Season.h"
#include "foundation/AbstractController.h"

class QuestController : public AbstractController<QuestController> {
 public:
  // The event that runs, or is announced.
  struct Event {
    std::string id;
    ThemeBundle looks;
    std::int64_t promotionTime = 0, endTime = 0;  // ms since 1970
  };
  std::optional<Event> GetEventData() const;
  bool IsQuestRunning() const { return GetEventData().has_value(); }
  std::string GetEventId() const;
  bool CanShowEventRedDot() const;  // the player hasn't opened it yet
  void FireStatsForEventNotRunning() const;

  int LevelToUnlock = 0;                   // of the player
  bool AutoShowQuestPopupOnLobby = false;  // at the next visit
};
