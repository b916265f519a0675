#include "engine/Sound.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/Assets.h"
#include "engine/Synth.h"
#include "support/Stage.h"

using namespace engine;

namespace {
TEST(X, Render) {
  const char* folder = std::getenv("SOUNDS_TO");
  if (!folder) GTEST_SKIP();
}
}  // namespace
