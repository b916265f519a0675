#pragma once
#include "service/Peers.h"

namespace engine {
class World;
}

namespace peers {

// Frames in small slices of real time until it is so, while game time stands still; false when that takes too long.
bool Until(engine::World& world, const std::function<bool()>& isSo);

}  // namespace peers
