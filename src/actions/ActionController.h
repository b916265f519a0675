#pragma once
// The one runner of presentation steps.

#include <deque>
#include <functional>
#include <vector>

#include "actions/IAction.h"
#include "engine/World.h"
#include "foundation/AbstractController.h"

// Where the runner finds the holder of a loaded scene; the app fills it in.
struct SceneHolders : engine::System {
  std::function<engine::Ref<ComponentHolder>(const engine::Scene&)> game = [](auto&) { return nullptr; };
  std::function<engine::Ref<LobbyComponentHolder>(const engine::Scene&)> lobby = [](auto&) { return nullptr; };
  std::function<engine::Ref<LoadingComponentHolder>(const engine::Scene&)> loading = [](auto&) { return nullptr; };
};

class ActionController : public AbstractController<ActionController> {
 public:
  // A queueable step starts when those before it are over, others at once; either may be before this returns.
  void RunAction(const ActionPtr& action);
  void RunActions(const std::vector<ActionPtr>& actions);
  void RunActionInNextFrame(const ActionPtr& action);
  // Once the predicate holds, which is asked once a frame, and then after the delay in seconds.
  void RunActionOnCondition(const ActionPtr& action, std::function<bool()> predicate, float delay = 0);

  // Held until the game scene stands, or until the lobby's player has loaded; those held then run newest first.
  void QueueActionToRunOnGameLoad(const ActionPtr& action);
  void QueueActionToRunOnUserLoad(const ActionPtr& action);
  void RunQueuedActionOnGameLoad();
  void RunQueuedActionOnUserLoad();

  // Only the running step is stopped; a waiting one is taken out.
  void RemoveActionFromQueue(const IAction& action);
  // Stops the running step and drops those that wait, unless the app is in the background. With `cancelTween` also
  // everything that was to run later, and all tweens of the app, without completing them.
  void StopAllActions(bool cancelTween);
  // To all steps that wait or run.
  void OnStateChangeEvent(const EventArgs& args);

  // By the board, once the game scene is set up.
  void InitializeComponentHolder();
  bool IsLoadingCompInitialized() const { return bool(loadingComponentHolder_); }
  bool HasRunningQueuedAction() const { return currentAction_ != nullptr; }

  void Reset() override;

 protected:
  void Initialize() override;

 private:
  using Queue = std::deque<ActionPtr>;

  void OnComplete(IAction& action);
  void ProcessQueue();
  engine::Routine RunAfter(engine::Wait wait, ActionPtr action, float delay = 0);
  engine::Routine RunOnUserLoad(ActionPtr action);
  void OnSceneLoaded(const std::string& name);
  void CheckActionStuck();

  Queue serialActionQueue_, wrappedSerialActionQueue_;  // the wrapped one goes first
  ActionPtr currentAction_;
  int currentActionTime_ = 0;  // milliseconds, by the polls
  bool queuePaused_ = false;

  std::vector<ActionPtr> queuedActionsForLobbyLoad_, queuedActionsForGame_;
  std::string loadedSceneName_;
  engine::Ref<ComponentHolder> componentHolder_;
  engine::Ref<LobbyComponentHolder> lobbyComponentHolder_;
  engine::Ref<LoadingComponentHolder> loadingComponentHolder_;
};
extern template void AbstractController<ActionController>::Make();
