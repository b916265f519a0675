#pragma once
// One task on the card of a day: how far it has come, what it brings, and the way to it. See
// assets/quest/Task.xml.

#include "engine/Component.h"
#include "quest/QuestRecords.h"

class ColorButton;
namespace engine {
class Image;
class Label;
class Slider;
}  // namespace engine

// What is to be done, in the player's language.
std::string QuestTaskText(const EventTask& task);
// Fills the way of a bar, which is green at its end.
void ShowProgress(engine::Image& fill, const engine::Entity& way, int done, int target);

class MilestoneTask : public engine::Component {
 public:
  void Initialize(const DaruEvent& event, int day, const EventTask& task);
  void OnCollectPressed();  // or goes to the task
  void OnSkipPressed();

 private:
  const EventTask* Find() const;  // as it is now
  std::string Info() const;
  void FlyReward(const EventTask& task);

  std::string eventId_, taskId_;
  int milestoneId_ = 1;
  std::string awaited_;  // the task whose reward flies once it is the player's

  engine::Ref<engine::Label> description_, progress_, amount_, actionWord_;
  engine::Ref<engine::Image> back_, fill_, reward_, skipMark_;
  engine::Ref<engine::Entity> way_, tick_, skip_;
  engine::Ref<ColorButton> action_;

  OPERATIONS(OnCollectPressed, OnSkipPressed)
  FIELDS(description_, progress_, amount_, actionWord_, back_, fill_, reward_, skipMark_, way_, tick_, skip_, action_)
};
