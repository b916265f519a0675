// Power-ups and second rolls at an online table, by taps, against the servers in small.

#include "app/Wiring.h"
#include "board/Board.h"
#include "board/Dice.h"
#include "board/PlayerComponent.h"
#include "board/PowerupLayer.h"
#include "config/ConfigurationController.h"
#include "foundation/DaruCache.h"
#include "protocol/RouterConnectionHandler.h"
#include "service/Service.h"
#include "session/GameController.h"
#include "startup/LoginController.h"
#include "startup/SceneController.h"
#include "startup/UserController.h"
#include "support/Outside.h"
#include "support/Peers.h"
#include "support/Stage.h"

using engine::Entity;
using engine::Ref;

namespace {

class PowerupTest : public Stage {
 protected:
  PowerupTest() : device(outside::Record(*world)), service(service::Service::Start()) {
    JoinStoreys();
    ConfigurationController::Instance().SetServerOverride(service->Url());
    engine::The<RouterPorts>().usual = engine::The<RouterPorts>().other = service->RouterPort();
    DaruCache::SetLanguage(static_cast<int>(Languages::ENGLISH));
  }

  static GameController& Session() { return GameController::Instance(); }
  bool Soon(const std::function<bool()>& isSo) { return peers::Until(*world, isSo); }
  // Time passes in steps, since messages are on their way in between.
  bool InTime(const std::function<bool()>& isSo) {
    for (int i = 0; i < 200 && !isSo(); ++i) {
      Step(0.5);
      Soon([frames = 0]() mutable { return ++frames > 10; });
    }
    return isSo();
  }

  void ComeToMyTurn() {
    engine::Scenes::Load("PreLoadingScene", engine::LoadMode::Single);
    ASSERT_TRUE(
        Soon([] { return SceneController::Instance().IsLobbyLoaded() && LoginController::Instance().IsLoggedIn(); }));
    Step(1);
    Session().TryRoomJoin(RuleType::PARCHEESI, GameType::TYPE_1v1, 500);
    ASSERT_TRUE(InTime([] { return Session().IsActive() && Session().IsMyTurn(); }));
    Step(3);
    seat = engine::FindObject<Board>()->GetPlayerComponent(TheGame().MyIndex());
  }

  std::int64_t Cash() {
    auto lock = service->Players().Lock();
    return service->Players().Find(UserController::GetCurrentUser()->Pid)->Number("gems");
  }
  static bool HasFive() {
    const auto& dice = TheGame().Me()->DoubleDiceDealt;
    return dice[0] == 5 || dice[1] == 5;
  }

  outside::Device& device;
  Ref<service::Service> service;
  Ref<PlayerComponent> seat;
};

}  // namespace

TEST_F(PowerupTest, AWishIsBoughtAndFallsAndTheDiceCanBeThrownAgain) {
  ComeToMyTurn();
  const std::int64_t cash = Cash();
  const Ref<Entity> again = &seat->PowerupLayer->entity(), wishes = seat->entity().Find("Wishes");
  ASSERT_TRUE(again->IsActiveInScene() && wishes->IsActiveInScene());
  EXPECT_FALSE(seat->PowerupLayer->IsReRollInteractable());

  Tap(wishes->Find("Button"));
  Step(0.5);
  Tap(wishes->Find("Choice/4"));
  Tap(&seat->Dices()[0]->entity());
  EXPECT_TRUE(HasFive());
  ASSERT_TRUE(Soon([&] { return Cash() == cash - 5; }));
  Step(1.5);
  EXPECT_TRUE(seat->PowerupLayer->IsReRollInteractable());

  Tap(again->Find("Roll"));
  ASSERT_TRUE(Soon([&] { return Cash() == cash - 10; }));
  Step(1.5);
  EXPECT_EQ(seat->PowerupLayer->GetPowerUpLeft(), 2);
  EXPECT_FALSE(seat->PowerupLayer->IsReRollInteractable());
}
