#pragma once
// The whole app against the servers in small, with a player who has something of everything.

#include "ads/Film.h"
#include "app/Wiring.h"
#include "config/ConfigurationController.h"
#include "engine/Http.h"
#include "engine/Service.h"
#include "foundation/DaruCache.h"
#include "protocol/RouterConnectionHandler.h"
#include "service/Rest.h"
#include "service/Service.h"
#include "startup/LoginController.h"
#include "startup/SceneController.h"
#include "support/Outside.h"
#include "support/Peers.h"
#include "support/Stage.h"

class AppStage : public Stage {
 protected:
  explicit AppStage(bool isNew = false, engine::WorldOptions options = Options())
      : Stage(std::move(options)), device(outside::Record(*world)), service(service::Service::Start(isNew)) {
    world->AddSystem(std::make_unique<Patience>());
    JoinStoreys();
    service->Players().isQuiet = true;
    ConfigurationController::Instance().SetServerOverride(service->Url());
    engine::The<RouterPorts>().usual = engine::The<RouterPorts>().other = service->RouterPort();
    DaruCache::SetNotificationEnabled(false);                      // a friend who comes would lie over what is tapped
    DaruCache::SetLanguage(static_cast<int>(Languages::ENGLISH));  // which a new player is asked for
  }

  // For runs by chance. Nobody looks at the frames, and they are long.
  void BeginBySeed(std::uint64_t seed, std::int64_t frameMicros) {
    engine::Random::Seed(seed);
    service::SeedChance(seed);
    RunningOptions().frameMicros = frameMicros;
    service->Players().isQuiet = false;  // so there is all that can be
  }
  engine::WorldOptions& RunningOptions() { return const_cast<engine::WorldOptions&>(world->Options()); }

  static void Begin() { engine::Scenes::Load("PreLoadingScene", engine::LoadMode::Single); }
  bool LogIn() {  // to the lobby
    Begin();
    return Soon([] { return SceneController::Instance().IsLobbyLoaded() && LoginController::Instance().IsLoggedIn(); });
  }

  bool LoadAnew() {  // as after a long time away
    LoginController::Instance().ReloadGame();
    return InTime(
        [] { return SceneController::Instance().IsLobbyLoaded() && LoginController::Instance().IsLoggedIn(); });
  }

  // For the popups that wait for another visit.
  bool ComeBackToLobby() {
    SceneController::Instance().loadLobbyScene(true);
    return InTime(
        [] { return SceneController::Instance().IsInLobby() && SceneController::Instance().IsLobbyLoaded(); });
  }

  bool Soon(const std::function<bool()>& isSo) { return peers::Until(*world, isSo); }
  // Until the answers are there that the servers don't keep back, and messages have had a moment. No time passes.
  void Settle() {
    Soon([this, frames = 0]() mutable {
      return ++frames > 1 && (engine::Http::Unanswered() <= service->Kept() || frames > 2000);
    });
  }
  // Answers come within a quarter of a second, however slow the machine is.
  void Step(double seconds) {
    for (constexpr double kPart = 0.25; seconds > 0; seconds -= kPart) {
      Stage::Step(std::min(seconds, kPart));
      if (engine::Http::Unanswered() > service->Kept()) Settle();
    }
  }
  bool InTime(const std::function<bool()>& isSo, int steps = 60) {
    for (; !isSo(); --steps) {
      if (steps <= 0) return false;
      Step(0.5);
      Settle();
    }
    return true;
  }
  void LeaveFilm() {  // as the one after a game, once it lets him
    const engine::Ref<Film> film = engine::FindObject<Film>();
    const auto close = film ? film->entity().Find("SafeArea/Close") : nullptr;
    if (close && close->IsActive()) Tap(close);
  }
  bool SeeFilm() {  // to its end, where it pays
    const auto part = [](const char* name) {
      const engine::Ref<Film> film = engine::FindObject<Film>();
      return film ? film->entity().Find(name) : nullptr;
    };
    if (!InTime([&] { return part("SafeArea/Tick") && part("SafeArea/Tick")->IsActive(); })) return false;
    Tap(part("SafeArea/Close"));
    return true;
  }

  // Nothing lost, nothing twice, once his receipt has come.
  void ExpectHisMoney() {
    Settle();
    ASSERT_TRUE(InTime([] { return !UserController::Instance().IsReceiptFetchInProgress(); }));
    auto lock = service->Players().Lock();
    const service::Player& player = *service->Players().Find(TheUser().Pid);
    EXPECT_EQ(TheUser().Coins, player.Coins());
    EXPECT_EQ(TheUser().Cash, player.Number("gems"));
    EXPECT_EQ(TheUser().Xp, player.Number("xp"));
  }

  outside::Device& device;
  engine::Ref<service::Service> service;

 private:
  // No frame begins before all that was sent has come, so a test runs the same way on a quick and on a busy machine.
  struct Patience : engine::System {
    void FrameEnd() override { peers::LetOthersRest(); }
  };
};
