#pragma once
// Gives a control the look of being enabled or disabled, and with it the pictures and labels below it that carry a
// UIComponent as well, so that a whole button greys out at once.

#include <vector>

#include "engine/Selectable.h"

class UIComponent : public engine::StateLook {
 public:
  bool IsInteractable() const { return interactable_; }
  void SetInteractable(bool interactable);

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void FindUIComponentInChildren(const engine::Entity& parent);
  void DoStateTransition(engine::SelectionState state, bool instant);

  bool interactable_ = true;
  bool overRideParentState_ = false;  // keeps a look of its own
  std::vector<engine::Ref<UIComponent>> childrenUIComponent_;
  engine::SelectionState state_ = engine::SelectionState::Normal;  // its own, or that of the one above it

  FIELDS(interactable_, overRideParentState_)
};
