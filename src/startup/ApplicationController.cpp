#include "startup/ApplicationController.h"

#include "config/ConfigurationController.h"
#include "engine/Template.h"
#include "foundation/DaruCache.h"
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

void ApplicationController::QuitApplication() { SceneController::Instance().loadQuitScene(false); }
