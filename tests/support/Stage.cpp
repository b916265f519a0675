#include "support/Stage.h"

#include "engine/Assets.h"

namespace {
std::vector<std::string>* heard = nullptr;
}

void Stage::Heard(engine::Log::Level level, const std::string& text) {
  if (level == engine::Log::Level::Error && heard) heard->push_back(text);
}

engine::WorldOptions Stage::Options() { return {.utcStart = 1'767'225'600'000}; }  // 1 January 2026, 00:00 UTC

Stage::Stage(engine::WorldOptions options) {
  heard = &errors;
  engine::Log::OnWrite().Add(&Stage::Heard);
  engine::Log::SetPrinted(engine::Log::Level::Error);
  world = std::make_unique<engine::World>(std::move(options));
}

Stage::~Stage() {
  world.reset();
  engine::Log::OnWrite().Remove(&Stage::Heard);
  engine::Assets::ClearProvided();
  engine::Template::ForgetAll();
  heard = nullptr;
  for (const std::string& error : errors) ADD_FAILURE() << "unexpected: " << error;
}

void Stage::Frame(int count) {
  while (count-- > 0) world->Frame();
}

engine::Ref<engine::Entity> Stage::Make(std::string_view xml, const engine::Ref<engine::Entity>& parent) {
  return engine::Template::Read("test", std::string(xml)).Make(parent);
}
