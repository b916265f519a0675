#include "app/Wiring.h"

#include "config/ConfigurationController.h"
#include "engine/Scenes.h"
#include "foundation/Questions.h"
#include "localisation/QJLanguageSupport.h"

void Wire() {
  engine::Scenes::SetBuild({"PreLoadingScene", "LoadingScene", "LobbyScene", "Game", "QuitScene"});
  InstallLabelTokens();
  Ask().gameRule = [](RuleType type) {
    return ConfigurationController::Instance().GameRulesConfiguration().Find(type);
  };
}
