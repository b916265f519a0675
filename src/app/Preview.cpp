#include "app/Preview.h"

#include "engine/Time.h"
#include "lobby/PopupSteps.h"
#include "protocol/WinMeta.h"
#include "session/GameController.h"
#include "session/RematchPopup.h"
#include "session/ResultPopup.h"
#include "session/ResultPopupTwoVTwo.h"
#include "startup/SceneController.h"
#include "startup/UserController.h"

namespace {

// ---- Popups that are filled by whoever shows them

std::vector<std::string> Pids() {
  std::vector<std::string> all;
  for (const auto& player : GameController::Instance().Game()->SeatedPlayers()) all.push_back(player->Pid);
  return all;
}

WinMeta Results() {
  static constexpr const char* kNames[] = {"Marlow", "Wilhelmina-Josephine", "Theo", "Ines"};
  WinMeta results{.Rank = 1, .Rewards = 1'250'000};
  int rank = 0;
  for (const std::string& pid : Pids()) {
    results.RewardsMeta.push_back(
        {.UserId = pid, .Name = kNames[rank], .Rank = rank + 1, .GameScore = 180 - 40 * rank});
    ++rank;
  }
  results.UserId = results.RewardsMeta[0].UserId;
  results.RewardsMeta[0].Reward = results.Rewards;
  return results;
}

void ShowResult(int popup) {
  Run(OpenPopup<ResultPopup>("ShowResult", popup, [](ResultPopup& view) {
    const std::string myPid = UserController::GetCurrentUser()->Pid;
    view.SetResults(Results(), {.myPid = myPid, .isGameOver = true, .isRematch = true, .timer = 10});
  }));
}

struct Example {
  int popup;
  void (*show)();
};
const Example kExamples[] = {
    {POPUPS.GAME_RESULT_POPUP, [] { ShowResult(POPUPS.GAME_RESULT_POPUP); }},
    {POPUPS.GAME_RESULT_POPUP_V1, [] { ShowResult(POPUPS.GAME_RESULT_POPUP_V1); }},
    {POPUPS.RESULT_POPUP_2V2,
     [] {
       Run(OpenPopup<ResultPopupTwoVTwo>("ShowResult", POPUPS.RESULT_POPUP_2V2,
                                         [](auto& view) { view.SetResults(Results(), false); }));
     }},
    {POPUPS.REMATCH_POPUP,
     [] {
       Run(OpenPopup<RematchPopup>("ShowRematch", POPUPS.REMATCH_POPUP,
                                   [](RematchPopup& view) { view.Initialize(Pids(), 10); }));
     }},
};

// ---- Ways

bool IsSame(std::string_view a, std::string_view b) {
  return std::ranges::equal(a, b, [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

void WaitFor(const std::function<bool()>& isThere) {
  constexpr double kLongest = 30;
  const double end = engine::Time::Now() + kLongest;
  while (!isThere()) {
    if (engine::Time::Now() > end) throw std::runtime_error("the popup's scene does not come");
    engine::World::Current().Frame();
  }
}

void GoToTable() {
  if (!SceneController::Instance().IsInGame()) StartTable(RuleType::PARCHEESI, 4);
  WaitFor([] {
    const Game* game = GameController::Instance().Game();
    return SceneController::Instance().IsInGame() && game && game->SeatedPlayers().size() == 4;
  });
  engine::World::Current().Step(2);  // the table is laid
}

}  // namespace

const PopupName* FindPopup(std::string_view name) {
  for (const PopupName& one : AllPopups())
    if (IsSame(one.Name(), name)) return &one;
  return nullptr;
}

void StartTable(RuleType rule, int players) {
  const GameType type = players == 2 ? GameType::TYPE_1v1 : GameType::TYPE_4p;
  GameController::Instance().TryLocalRoomJoin(rule, type, 1, players - 1);
}

void SeatExamplePlayer() {
  auto user = UserController::BuildOfflineUserModel();
  user->Name = "Marlow";
  user->Coins = 48'250;
  user->Cash = 320;
  user->Xp = 7250;
  user->GamesPLayed = 236;
  user->GamesWon = 97;
  user->TotalEarning = 412'000;
  user->PawnCaptured = 1384;
  UserController::Instance().SetCurrentUser(std::move(user));
}

bool OpenExample(const PopupName& popup) {
  WaitFor([] { return SceneController::Instance().IsLobbyLoaded() || SceneController::Instance().IsInGame(); });
  WaitFor([] { return SceneController::Instance().IsPopupSceneLoaded(); });
  PopupController& popups = PopupController::Instance();
  if (!popups.GetPopup(popup)) return false;
  if (popup.Path().starts_with("Popups/Game/")) GoToTable();
  auto example = std::ranges::find(kExamples, int(popup), &Example::popup);
  example != std::end(kExamples) ? example->show() : Run(ActionShowPopup::Create(popup));
  return true;
}
