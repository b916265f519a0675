#pragma once
// Small things that views ask for again and again.

#include <string_view>

#include "engine/Curve.h"
#include "engine/Event.h"
#include "engine/Math.h"

namespace engine {
class Component;
class Entity;
class ScrollView;
class Tween;
}  // namespace engine

namespace Utils {

// By a way on the screen, in screen units.
void MoveObject(const engine::Ref<engine::Entity>& object, engine::Vec2 way);

}  // namespace Utils

namespace EngineExtension {

// "#FFD700", "#FD0", both with alpha too, or one of the sixteen names of HTML. Transparent black for anything else.
engine::Color ConvertStringToColor(std::string_view color);
bool CaseInsensitiveContains(std::string_view text, std::string_view value);

// The normalised position that centres a point of the content, measured from its lower left corner, or an item in it.
// A direction in which nothing can scroll keeps its position.
engine::Vec2 CalculateFocusedScrollPosition(const engine::ScrollView& scrollView, engine::Vec2 focusPoint);
engine::Vec2 CalculateFocusedScrollPosition(const engine::ScrollView& scrollView, const engine::Entity& item);
void FocusOnItem(engine::ScrollView& scrollView, const engine::Entity& item);
// Moves it there in that time; a curve that goes beyond 1 stays at the end.
engine::Ref<engine::Tween> GlideTo(engine::ScrollView& scrollView, engine::Vec2 position, float seconds,
                                   const engine::Curve& curve = {});

void WaitForFrameToEnd(engine::Component& owner, engine::Callback<> callback);

}  // namespace EngineExtension
