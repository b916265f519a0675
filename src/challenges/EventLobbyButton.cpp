#include "challenges/EventLobbyButton.h"

#include "engine/Label.h"
#include "engine/Template.h"
#include "engine/Tween.h"
#include "foundation/Clock.h"
#include "foundation/Texts.h"
#include "lobby/FeatureNotifComponent.h"

COMPONENT(EventLobbyButton)

bool EventLobbyButton::HasLooks() const { return art_->ChildCount() > 0; }
void EventLobbyButton::SetLooks(const engine::Template& picture) { picture.Make(art_); }

void EventLobbyButton::SetTimes(std::int64_t startTime, std::int64_t endTime) {
  startTime_ = startTime;
  endTime_ = endTime;
}

void EventLobbyButton::SetNotification(int greenCount, int redCount) {
  badge_->SetGreenCount(greenCount);
  badge_->SetRedCount(redCount);
}

void EventLobbyButton::SlideIn(float widths) {
  const engine::Vec2 place = entity().Anchored();
  entity().SetActive(true);
  entity().SetAnchored(place + engine::Vec2(widths * entity().Size().x, 0));
  engine::MoveAnchoredX(entity(), place.x, 0.5f).Ease(engine::Ease::OutCubic).OnKill(this, [this, place] {
    entity().SetAnchored(place);
  });
}

void EventLobbyButton::OnEnable() {
  Every("time", 0, 1, [this] { ShowTime(); });
}

void EventLobbyButton::OnDisable() { Cancel("time"); }

// Until it begins, then until it ends; after that it is gone.
void EventLobbyButton::ShowTime() {
  const std::int64_t now = Utils::MillisecondsNow();
  const std::int64_t seconds = ((now < startTime_ ? startTime_ : endTime_) - now) / 1000;
  if (seconds < 1) return entity().SetActive(false);
  time_->SetText(Utils::Trim(Utils::FormatTwoTime(seconds)));
}
