#include "foundation/UIComponent.h"

#include "engine/Template.h"

using namespace engine;

COMPONENT(UIComponent)

void UIComponent::OnCreate() {
  StateLook::OnCreate();
  FindUIComponentInChildren(entity());
  Ref<Selectable> control = entity().Get<Selectable>();
  if (control && control->Transition() != Transition::None) {
    TakeLook(*control);
    interactable_ &= control->Interactable();
  }
  if (!interactable_) DoStateTransition(SelectionState::Disabled, true);
}

// What changed while it was away.
void UIComponent::OnEnable() { ShowState(state_, true); }

// One that is found here looks after those below it.
void UIComponent::FindUIComponentInChildren(const Entity& parent) {
  for (const Ref<Entity>& child : parent.Children()) {
    Ref<UIComponent> found = child->Get<UIComponent>();
    if (!found) {
      FindUIComponentInChildren(*child);
    } else if (!found->overRideParentState_) {
      childrenUIComponent_.push_back(found);
    }
  }
}

void UIComponent::SetInteractable(bool interactable) {
  if (std::exchange(interactable_, interactable) == interactable) return;
  DoStateTransition(interactable ? SelectionState::Normal : SelectionState::Disabled, false);
}

void UIComponent::DoStateTransition(SelectionState state, bool instant) {
  state_ = state;
  if (IsActiveAndEnabled()) ShowState(state, instant);
  for (const Ref<UIComponent>& child : childrenUIComponent_)
    if (child) child->DoStateTransition(state, instant);
}
