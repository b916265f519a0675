#include "startup/ApplicationController.h"

#include "config/ConfigurationController.h"
#include "engine/Service.h"
#include "engine/Template.h"
#include "foundation/DaruCache.h"
#include "foundation/Telemetry.h"
#include "localisation/LanguageManager.h"
#include "sdk/StatsController.h"
#include "startup/SceneController.h"

COMPONENT(ApplicationController)

void ApplicationController::OnCreate() {
  AbstractController::OnCreate();
  if (IsDestroyed()) return;
  DaruCache::Init();
  ConfigurationController::Instance().PreloadConfigurations();
  StatsController::GetSharedController();
  LanguageManager::Instance();  // in the language of the settings
}

// ---- Reload

namespace {

// Apart from the controller, so that whoever listens does not start the app.
struct Reloads : engine::System {
  engine::Event<> resumed, reloaded;
  ApplicationController::ReloadTable table;
};

}  // namespace

engine::Event<>& ApplicationController::OnApplicationResumed() { return engine::The<Reloads>().resumed; }
engine::Event<>& ApplicationController::ReloadEvent() { return engine::The<Reloads>().reloaded; }
void ApplicationController::SetReloadTable(ReloadTable table) { engine::The<Reloads>().table = std::move(table); }

void ApplicationController::OnReload() {
  QJLogger::Log("ApplicationController OnReload start ");
  Telemetry::Count({"debug", 1, "app_reload"});
  for (auto reset : engine::The<Reloads>().table) reset();
  ReloadEvent().Raise();
  QJLogger::Log("ApplicationController OnReload end ");
}

void ApplicationController::QuitApplication() { SceneController::Instance().loadQuitScene(false); }
