#pragma once
// The button of an event in the lobby: a picture from the event's own bundle, and the time that is left.

#include <cstdint>

#include "engine/Component.h"

class FeatureNotifComponent;
namespace engine {
class Label;
class Template;
}  // namespace engine

class EventLobbyButton : public engine::Component {
 public:
  bool HasLooks() const;
  void SetLooks(const engine::Template& picture);
  void SetTimes(std::int64_t startTime, std::int64_t endTime);  // ms since 1970
  void SetNotification(int greenCount, int redCount);           // a negative one leaves that count

  // Shows it, coming from the side by so many widths.
  void SlideIn(float widths);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ShowTime();

  engine::Ref<engine::Entity> art_;
  engine::Ref<engine::Label> time_;
  engine::Ref<FeatureNotifComponent> badge_;
  std::int64_t startTime_ = 0, endTime_ = 0;

  FIELDS(art_, time_, badge_)
};
