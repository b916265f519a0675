// The lobby of a player who has every feature, against the servers in small.

#include "app/AppStage.h"
#include "engine/Button.h"
#include "lobby/LobbyComponent.h"
#include "lobby/PopupController.h"

namespace {

class LobbyTest : public AppStage {
 protected:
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
    if (!LogIn()) return false;
    Step(2);
    return Soon([this] {
      Step(2);
      return Part("Events/Quest")->IsActive() && Part("Events/MiniEvent")->IsActive() &&
             Part("Events/SeasonPass")->IsActive();
    });
  }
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
