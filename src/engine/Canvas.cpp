#include "engine/Canvas.h"

#include "engine/Screen.h"
#include "engine/Template.h"

namespace engine {
namespace {

std::vector<Canvas*>& Enabled() {
  static std::vector<Canvas*> all;
  return all;
}

}  // namespace

COMPONENT(Canvas)
COMPONENT(CanvasGroup)

void Canvas::OnCreate() { OnLateFrame(); }
void Canvas::OnEnable() { Enabled().push_back(this); }
void Canvas::OnDisable() { std::erase(Enabled(), this); }

// An overlay canvas lies over the screen, so that its world places are screen places.
void Canvas::OnLateFrame() {
  if (space_ != Space::Overlay || entity().Parent()) return;
  Vec2 size = Screen::Size();
  entity().SetPlace({.min = {0, 0}, .max = {0, 0}, .pivot = {0.5f, 0.5f}, .at = size * 0.5f, .size = size});
}

std::vector<Canvas*> Canvas::All() {
  std::vector<Canvas*> all = Enabled();
  std::stable_sort(all.begin(), all.end(), [](const Canvas* a, const Canvas* b) {
    return std::tie(a->space_, a->order_) > std::tie(b->space_, b->order_);
  });
  std::reverse(all.begin(), all.end());
  return all;
}

GroupState GroupState::Below(const CanvasGroup& group) const {
  if (!group.IsActiveAndEnabled()) return *this;
  GroupState around = group.ignoreParents_ ? GroupState() : *this;
  return {around.alpha * group.alpha_, around.interactable && group.interactable_,
          around.takesTouches && group.takesTouches_};
}

GroupState GroupState::Of(const Entity& entity) {
  GroupState state;
  if (Ref<Entity> parent = entity.Parent()) state = Of(*parent);
  for (const auto& one : entity.Components())
    if (auto* group = dynamic_cast<const CanvasGroup*>(one.get())) state = state.Below(*group);
  return state;
}

}  // namespace engine
