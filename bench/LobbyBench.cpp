#include <malloc.h>

#include <ctime>
#include <filesystem>
#include <fstream>

#include "PlayersApp.h"
#include "Ratio.h"
#include "app/Preview.h"
#include "engine/Scenes.h"
#include "popups/PopupController.h"
#include "startup/SceneController.h"

using namespace engine;

namespace {

// The app from its start on, for the player who has something of everything. Its folder of data is that of the run
// before.
class Run {
 public:
  Run() {
    Template::ForgetAll();
    Sprite::ForgetAll();
    Log::SetPrinted(Log::Level::Error);
    JoinStoreys();
    The<Device>().PretendNetwork(Reachability::NotReachable);
    Scenes::Load(SceneController::PRELOAD_SCENE_NAME, LoadMode::Single);
    while (!SceneController::Instance().IsInLobby()) Show();
    SeatPlayer("player");
  }
  void ShowLobby() {
    while (!SceneController::Instance().IsLobbyLoaded()) Show();
    Show();  // its features come a frame later
  }
  void Show(double seconds = 0) {
    world.Step(seconds);
    world.Frame();
    renderer.DrawFrame();
  }
  void ShowSecond(bool isWhole) {
    for (int frame = 0; frame < 60; ++frame) {
      if (isWhole) renderer.ForgetFrame();
      Show();
    }
  }

  static std::string Folder() { return std::filesystem::temp_directory_path() / "pawnmere-lobby-bench"; }

 private:
  World world{{.data = Folder()}};
  Renderer& renderer = Renderer::Install(world, {.pixels = PlayersApp::kPixels});
};

// Of one core, whatever else the machine does.
double SecondsNow() { return double(std::clock()) / CLOCKS_PER_SEC; }

// From the end of loading to a lobby that answers taps, in seconds.
double TimeOfLobby() {
  Run run;
  const double start = SecondsNow();
  run.ShowLobby();
  const double seconds = SecondsNow() - start;
  run.Show();  // what was drawn is kept by now
  return seconds;
}

void ForgetRuns() {
  std::filesystem::remove_all(Run::Folder());
  std::filesystem::create_directories(Run::Folder());
}

void LobbyOfTheFirstStart(benchmark::State& state) {
  double seconds = 0;
  for (auto _ : state) {
    ForgetRuns();
    seconds += TimeOfLobby();
  }
  state.counters["ratio"] = seconds / double(state.iterations());
  state.counters["limit"] = 0.3;
}
BENCHMARK(LobbyOfTheFirstStart)->Iterations(3);

void LobbyOfALaterStart(benchmark::State& state) {
  ForgetRuns();
  TimeOfLobby();
  double seconds = 0;
  for (auto _ : state) seconds += TimeOfLobby();
  state.counters["ratio"] = seconds / double(state.iterations());
  state.counters["limit"] = 0.3;
}
BENCHMARK(LobbyOfALaterStart)->Iterations(5);

double ResidentMegabytes() {
  malloc_trim(0);
  std::ifstream file("/proc/self/statm");
  double all = 0, resident = 0;
  file >> all >> resident;
  return resident * 4096 / (1 << 20);
}

// In megabytes.
void LobbyAndEveryPopupOnce(benchmark::State& state) {
  for (auto _ : state) {
    Run run;
    run.ShowLobby();
    for (const std::string_view name : PreviewNames()) {
      OpenPreview(name);
      if (SceneController::Instance().IsInGame()) break;  // the others belong to a table
      run.Show(1);
      PopupController::Instance().HideAllActivePopups();
    }
    state.counters["ratio"] = ResidentMegabytes();
  }
  state.counters["limit"] = 200;
}
BENCHMARK(LobbyAndEveryPopupOnce)->Iterations(1);

// The longest frame while a chest opens for the first time, over copying one screen.
void LongestFrameOfAChest(benchmark::State& state) {
  const auto secondsOf = [](auto call) {
    const double start = SecondsNow();
    call();
    return SecondsNow() - start;
  };
  std::vector<std::uint32_t> screen(std::size_t(PlayersApp::kPixels.x * PlayersApp::kPixels.y)), copy = screen;
  double ratio = 1e9;  // the best, as memory that the machine hands out anew takes longer than all drawing
  for (auto _ : state) {
    ForgetRuns();
    Run run;
    run.ShowLobby();
    for (int frame = 0; frame < 120; ++frame) run.Show();
    OpenPreview("ChestAndCollectionRewardsPopup");
    double longest = 0;
    for (int frame = 0; frame < 120; ++frame) longest = std::max(longest, secondsOf([&] { run.Show(); }));
    const double copying = secondsOf([&] {
      for (int i = 0; i < 100; ++i) {
        copy = screen;
        benchmark::DoNotOptimize(copy.data());
      }
    });
    ratio = std::min(ratio, longest * 100 / copying);
  }
  state.counters["ratio"] = ratio;
  state.counters["limit"] = 600;
}
BENCHMARK(LongestFrameOfAChest)->Iterations(5);

// The slow moment of a small game, drawn by its changes, over each frame whole.
void SecondOf(benchmark::State& state, const char* popup, double begin) {
  ForgetRuns();
  Run run;
  run.ShowLobby();
  OpenPreview(popup);
  run.Show(begin);
  for (int frame = 0; frame < 10; ++frame) run.Show();  // makes the pictures
  MeasureRatio(state, 0.6, [&] { run.ShowSecond(false); }, [&] { run.ShowSecond(true); });
}
BENCHMARK_CAPTURE(SecondOf, ShufflingHats, "HatTrickPopup", 4.2)->Iterations(2);
BENCHMARK_CAPTURE(SecondOf, Scratching, "RuvurarAredePopup-scratch", 0.2)->Iterations(1);
BENCHMARK_CAPTURE(SecondOf, RollingDice, "DiceJackpotPopup-rolling", 1)->Iterations(3);

}  // namespace
