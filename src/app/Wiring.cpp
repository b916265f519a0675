#include "app/Wiring.h"

#include "engine/Scenes.h"
#include "localisation/QJLanguageSupport.h"

void Wire() {
  engine::Scenes::SetBuild({"PreLoadingScene", "LoadingScene", "LobbyScene", "Game", "QuitScene"});
  InstallLabelTokens();
}
