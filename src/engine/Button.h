#pragma once
#include "engine/Selectable.h"

namespace engine {

// <Button click="CloseClicked"/>
class Button : public Selectable, public Clickable {
 public:
  Event<> click;

  void OnClick(const Touch& touch) override;

  FIELDS(click)
};

}  // namespace engine
