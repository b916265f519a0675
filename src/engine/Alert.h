#pragma once
// The question of a device that has no dialog of its own: over everything, until one of its buttons is tapped.

#include "engine/Component.h"

namespace engine {

class Label;
struct AlertContent;

class Alert : public Component {
 public:
  static void Show(const AlertContent& content, Callback<bool> done);  // true for the positive button

 private:
  void Answer(bool isPositive);

  Ref<Label> title_, body_, positive_, negative_;
  Callback<bool> done_;

  FIELDS(title_, body_, positive_, negative_)
  OPERATIONS(Answer)
};

}  // namespace engine
