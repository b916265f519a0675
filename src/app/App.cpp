#include "app/App.h"

#include <cstdlib>

#include "app/SelfPlayReport.h"
#include "app/Wiring.h"
#include "config/ConfigurationController.h"
#include "engine/Renderer.h"
#include "engine/Scenes.h"
#include "engine/Time.h"
#include "engine/Touch.h"
#include "engine/World.h"

namespace {

std::string DataFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::string(data) + "/pawnmere";
  const char* home = std::getenv("HOME");
  return std::string(home && *home ? home : ".") + "/.local/share/pawnmere";
}

}  // namespace

int RunApp(const Options& options) {
  if (options.selfPlay > 0) {
    engine::World world({.seed = options.seed ? *options.seed : std::random_device()()});
    Wire();
    ConfigurationController::Instance().PreloadConfigurations();
    return ReportSelfPlay(options);
  }
  engine::WorldOptions about{.stepped = options.headless, .data = options.data.empty() ? DataFolder() : options.data};
  about.seed = options.seed ? *options.seed : std::random_device()();
  engine::World world(about);
  engine::Renderer& renderer = engine::Renderer::Install(world, {.window = !options.headless, .title = "Pawnmere"});
  world.AddSystem(std::make_unique<engine::TouchSystem>());  // after the window, which brings the input
  Wire();
  engine::Scenes::Load("PreLoadingScene", engine::LoadMode::Single);

  while (!world.HasQuit() && !(options.seconds && engine::Time::Now() >= *options.seconds)) world.Frame();
  if (!options.picture.empty()) renderer.WritePng(options.picture);
  return 0;
}
