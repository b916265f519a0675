#include "app/Wiring.h"

#include "achievements/AchievementController.h"
#include "actions/ActionController.h"
#include "app/GameAnswers.h"
#include "app/ReloadTable.h"
#include "board/ComponentHolder.h"
#include "config/ConfigurationController.h"
#include "config/ExperimentController.h"
#include "engine/MainThread.h"
#include "engine/Scenes.h"
#include "engine/Service.h"
#include "foundation/Questions.h"
#include "lobby/LobbyComponentHolder.h"
#include "localisation/QJLanguageSupport.h"
#include "minigames/DiceLandController.h"
#include "player/UserController.h"
#include "protocol/SessionQuestions.h"
#include "sdk/StatsController.h"
#include "startup/ApplicationController.h"
#include "startup/CocosCacheDuplicator.h"
#include "startup/LoadingComponentHolder.h"
#include "startup/LoginController.h"
#include "startup/SceneController.h"
#include "startup/SessionController.h"

namespace {

template <class T>
engine::Ref<T> InScene(const engine::Scene& scene) {
  for (const engine::Entity* root : scene.roots)
    if (engine::Ref<T> found = root->GetInChildren<T>()) return found;
  return nullptr;
}

void AnswerQuestions() {
  Questions& ask = Ask();
  ask.locale = [] { return UserController::GetCurrentUser() ? UserModel::GetLocale() : ""; };
  ask.currencySymbol = [] {
    const UserModel* user = UserController::GetCurrentUser();
    return user ? user->GetLocaleCurrencySymbol() : "";
  };
  ask.variant = [](std::string_view name) { return ExperimentController::Instance().GetVariantForExperiment(name); };
  ask.gameRule = [](RuleType type) { return ConfigurationController::Instance().GameRulesConfiguration().Find(type); };
#ifdef PAWNMERE_DEVELOPMENT
  ask.isDebugBuild = [] { return true; };
#else
  ask.isDebugBuild = [] { return false; };
#endif
  ask.isDiceLandOn = [] { return DiceLandController::Instance().IsEligibleForDiceLand(); };
  static constexpr auto achievements = []() -> AchievementController& { return AchievementController::Instance(); };
  ask.achievement = [] { return achievements().IsAchievementRunning() ? achievements().AchievementData() : nullptr; };
  ask.achievementConfig = [](int variant) { return achievements().ConfigFor(variant); };
  ask.isLoadingScene = [] { return SceneController::Instance().IsInLoading(); };
  ask.takeOldPreferences = [] { CocosCacheDuplicator::Instance().CheckAndTransferDataFromCocos(); };
  ask.noteOldDeviceId = [](const std::string& id) { ApplicationController::Instance().UniqueDeviceIdForStats = id; };

  SessionQuestions& session = AskSession();
  static constexpr auto base = []() -> const BaseConfiguration& {
    return ConfigurationController::Instance().BaseConfiguration();
  };
  session.stateServerAddress = [] { return base().StateServerAddress; };
  session.stateServerAddressFallback = [] { return base().StateServerAddressFallback; };
  session.disableSocket443 = [] { return base().DisableSocket443; };
  session.onlineLoginInProgress = [] { return SessionController::Instance().OnlineLoginInProgress(); };
  session.offlineLoad = [] { return SessionController::Instance().OfflineLoad(); };
  session.isLoggedIn = [] { return LoginController::Instance().IsLoggedIn(); };

  auto& holders = engine::The<SceneHolders>();
  holders.game = InScene<ComponentHolder>;
  holders.lobby = InScene<LobbyComponentHolder>;
  holders.loading = InScene<LoadingComponentHolder>;
}

}  // namespace

void JoinStoreys() {
  Telemetry::SetService({.count =
                             [](const StatsRow& row) {
                               if (!engine::IsOnMainThread()) return engine::Post([row] { Telemetry::Count(row); });
                               if (StatsController* stats = StatsController::GetInstance()) stats->Count(row);
                             },
                         .countV2 = StatsController::CountV2,
                         .open = StatsController::OpenV2});
  InstallLabelTokens();
  AnswerQuestions();
  AnswerForGame();
  JoinReloadTable();
}
