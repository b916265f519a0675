#pragma once

#include <string>

#include "engine/World.h"

namespace engine {

// Whom secure connections trust. The peer's certificate and name are always checked.
struct Trust : System {
  std::string authority;  // PEM; empty for those that the device trusts
};

}  // namespace engine
