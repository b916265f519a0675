#pragma once
// Short effects on the board that go with moves and the end of a game. Nobody waits for them, but for the last one.

#include <vector>

#include "actions/IAction.h"
#include "engine/Math.h"

class DaruCell;
class PopUp;
namespace engine {
class Entity;
class Template;
}  // namespace engine

namespace ActionProcessBlockadeAnimation {
enum class Type { ADD, BREAK };
// A pawn has left the cell, which may break a blockade, or now stands where one may have formed.
ActionPtr Create(int pawnId, const engine::Ref<DaruCell>& cell, int userIndex, Type type);
ActionPtr Create(bool disableAllBlock, bool isQueueable);  // but for games of four
}  // namespace ActionProcessBlockadeAnimation

// A pawn is safe now.
namespace ActionSafeSpaceAnimation {
ActionPtr Create(const engine::Ref<engine::Entity>& animation);
}
namespace ActionDisableSafeZoneAnimations {
ActionPtr Create();
}

// A pawn enters its home lane, whose cells come in the order of the way: a light runs along it.
namespace ActionHomeLaneTileGlow {
ActionPtr Create(const std::vector<engine::Ref<DaruCell>>& homeLane, int userIndex);
}

// A pawn has left its base.
namespace ActionShowTokenOutSpark {
ActionPtr Create(const engine::Template& spark, const engine::Vec3& position);
}

namespace ActionShowConfetti {
ActionPtr Create(bool shouldPlaySound = true);
// From a place of that popup; its animation runs at that speed.
ActionPtr Create(const engine::Ref<PopUp>& popup, const engine::Vec2& position, float speed,
                 bool shouldPlaySound = true);
}  // namespace ActionShowConfetti

// At the end of a game. Its looks are those of its template, whatever the scale and the duration.
namespace ActionShowConfettiBurst {
ActionPtr Create(float scale, float duration, bool waitToComplete);
}
