#pragma once
// The way from the lobby into an event: a picture from the event's own bundle, the time that is left, and a count. Each
// kind of event has a button of its own class, which tells what stands on it.

#include <cstdint>
#include <string>

#include "engine/Component.h"

class FeatureNotifComponent;
namespace engine {
class Label;
class Template;
}  // namespace engine

class EventButton : public engine::Component {
 public:
  // The picture of that event; the next event brings its own.
  bool HasLooksOf(const std::string& eventId) const { return !eventId.empty() && eventId_ == eventId; }
  void SetLooks(const std::string& eventId, const engine::Template& picture);

  void SetNotification(int greenCount, int redCount);  // a negative one leaves that count

  // Shows it, coming from the side by so many widths.
  void SlideIn(float widths);

 protected:
  void OnEnable() override;
  void OnDisable() override;

  virtual void Tick() = 0;  // once a second while it is there

  void ShowText(const std::string& token, const std::string& number);
  // "Ends in 1d 3h". False when that moment has come.
  bool ShowTimeTo(const std::string& token, std::int64_t moment);  // ms since 1970

 private:
  engine::Ref<engine::Entity> art_;
  engine::Ref<engine::Label> time_;
  engine::Ref<FeatureNotifComponent> badge_;
  std::string eventId_;

  FIELDS(art_, time_, badge_)
};
