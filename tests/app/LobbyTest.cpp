// The lobby of a player who has every feature, against the servers in small.

#include "app/Wiring.h"
#include "config/ConfigurationController.h"
#include "engine/Button.h"
#include "engine/Service.h"
#include "foundation/DaruCache.h"
#include "lobby/LobbyComponent.h"
#include "lobby/PopupController.h"
#include "protocol/RouterConnectionHandler.h"
#include "service/Service.h"
#include "startup/LoginController.h"
#include "startup/SceneController.h"
#include "support/Outside.h"
#include "support/Peers.h"
#include "support/Stage.h"

namespace {

class LobbyTest : public Stage {
 protected:
  LobbyTest() : device(outside::Record(*world)), service(service::Service::Start()) {
    JoinStoreys();
    ConfigurationController::Instance().SetServerOverride(service->Url());
    engine::The<RouterPorts>().usual = engine::The<RouterPorts>().other = service->RouterPort();
    DaruCache::SetLanguage(static_cast<int>(Languages::ENGLISH));
    engine::Scenes::Load("PreLoadingScene", engine::LoadMode::Single);
  }
  bool Soon(const std::function<bool()>& isSo) { return peers::Until(*world, isSo); }
  static engine::Ref<engine::Entity> Part(const std::string& path) {
    const auto lobby = engine::FindObject<LobbyComponent>();
    return lobby ? lobby->entity().Find("SafeArea/" + path) : nullptr;
  }
  // To a film, or out of the app.
  static bool LeadsAway(const std::string& button) {
    return button == "Video" || button == "CashOnAds" || button == "Like" || button == "LogIn";
  }
  // With the pictures that come from the servers.
  bool ComeToLobby() {
    if (!Soon([] { return SceneController::Instance().IsLobbyLoaded() && LoginController::Instance().IsLoggedIn(); }))
      return false;
    Step(2);
    return Soon([this] {
      Step(2);
      return Part("Events/Quest")->IsActive() && Part("Events/MiniEvent")->IsActive() &&
             Part("Events/SeasonPass")->IsActive();
    });
  }

  outside::Device& device;
  engine::Ref<service::Service> service;
};

TEST_F(LobbyTest, EachButtonAnswers) {
  ASSERT_TRUE(ComeToLobby());
  PopupController& popups = PopupController::Instance();
  popups.HideAllActivePopups();
  int count = 0;
  for (const char* part : {"Hud", "Events", "Features"}) {
    for (const auto& button : Part(part)->AllInChildren<engine::Button>()) {
      if (!button->entity().IsActiveInScene() || LeadsAway(button->entity().Name())) continue;
      ++count;
      button->click();
      Frame();
      EXPECT_TRUE(popups.IsAnyPopupActive()) << part << " " << button->entity().Name();
      popups.HideAllActivePopups();
    }
  }
  EXPECT_GE(count, 12);
}

}  // namespace
