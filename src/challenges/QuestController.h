#pragma once
// The quest: an event of seven days with tasks and milestones.

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "config/Season.h"
#include "foundation/AbstractController.h"

class QuestController : public AbstractController<QuestController> {
 public:
  // As the configuration describes it.
  struct Event {
    std::string id;
    ThemeBundle looks;
    std::int64_t promotionTime = 0, startTime = 0, endTime = 0;  // ms since 1970
    std::vector<std::string> dice, frames;                       // that its days bring

    bool IsDicePresent(const std::string& diceId) const { return std::ranges::find(dice, diceId) != dice.end(); }
    bool IsFramePresent(const std::string& frameId) const { return std::ranges::find(frames, frameId) != frames.end(); }
    std::vector<std::string> GetAssetBundlesUsed() const;  // by these
  };
  std::optional<Event> CurrentEventData() const;  // it runs
  std::optional<Event> FutureEventData() const;   // it is announced
  std::optional<Event> GetEventData() const;      // the one or the other
  bool IsQuestRunning() const { return GetEventData().has_value(); }
  std::string GetEventId() const;
  bool CanShowEventRedDot() const;  // the player hasn't opened it yet
  void FireStatsForEventNotRunning() const;

  int LevelToUnlock = 0;                   // of the player
  bool AutoShowQuestPopupOnLobby = false;  // at the next visit

 protected:
  void Initialize() override;

 private:
  // The first one for which it is now between these two moments.
  std::optional<Event> Find(std::int64_t Event::*from, std::int64_t Event::*to) const;

  std::vector<Event> events_;
};
extern template void AbstractController<QuestController>::Make();
