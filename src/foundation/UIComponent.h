#pragma once
// Gives a control the look of being enabled or disabled, and with it the pictures and labels below it that carry a
// UIComponent as well, so that a whole button greys out at once.

#include <vector>

#include "engine/Selectable.h"

namespace engine {
class Animator;
class Image;
}  // namespace engine

// Every setter shows at once what it changes, those of the look too. What changes while its object is switched off
// shows as that comes back.
class UIComponent : public engine::StateLook {
 public:
  bool IsInteractable() const { return interactable_; }
  void SetInteractable(bool interactable);

  engine::SelectionState CurrentSelectionState() const;
  void EvaluateAndTransitionToSelectionState();  // shows it anew, unless it is disabled
  void InstantClearState() { ClearState(); }

  // The target graphic where that is a picture, and the animator beside this; else none.
  engine::Ref<engine::Image> Image() const;
  void SetImage(const engine::Ref<engine::Image>& image);
  engine::Ref<engine::Animator> Animator() const;

  // The one above, which this one follows.
  engine::Ref<UIComponent> ParentUIComponent() const { return parentUIComponent_; }

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnLookChanged() override { DoStateTransition(CurrentSelectionState(), false); }

 private:
  void FindUIComponentInChildren(const engine::Entity& parent);
  void DoStateTransition(engine::SelectionState state, bool instant);

  bool interactable_ = true;
  bool overRideParentState_ = false;  // keeps a look of its own
  engine::Ref<UIComponent> parentUIComponent_;
  std::vector<engine::Ref<UIComponent>> childrenUIComponent_;
  engine::SelectionState state_ = engine::SelectionState::Normal;  // its own, or that of the one above it

  FIELDS(interactable_, overRideParentState_)
};
