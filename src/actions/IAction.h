#pragma once
// A presentation step: an object that shows one thing that has happened. The model is always updated first.

#include <cstdint>
#include <memory>
#include <string>

#include "engine/Event.h"

class ComponentHolder;
class LobbyComponentHolder;
class LoadingComponentHolder;

// A notice to all steps that wait or run.
struct EventArgs {
  virtual ~EventArgs() = default;
};
struct IEvent : EventArgs {};  // without anything to tell
// The board is set up anew from the server's state.
struct ResetBoardEventArgs : EventArgs {};

class IAction;
using ActionPtr = std::shared_ptr<IAction>;
using ActionOnComplete = engine::Callback<IAction&>;

class IAction {
 public:
  virtual ~IAction() = default;

  // Milliseconds since 1970; 0 until the runner starts it.
  virtual std::int64_t StartTime() const = 0;
  virtual void SetStartTime(std::int64_t milliseconds) = 0;

  virtual void ForceStop() = 0;  // at once, whatever it still does
  virtual void Start() = 0;
  // It runs in order behind the others and reports its end; else it runs at once. Never changes.
  virtual bool IsQueueable() const = 0;
  virtual std::string GetName() const = 0;
  // Without a callback when it runs at once. The holders are those of the present scene; others are none.
  virtual void Initialize(const ActionOnComplete& onComplete, const engine::Ref<ComponentHolder>& gameHolder,
                          const engine::Ref<LobbyComponentHolder>& lobbyHolder,
                          const engine::Ref<LoadingComponentHolder>& loadingHolder) = 0;
  virtual void OnStateChangeEvent(const EventArgs& args) = 0;

  // While it runs, the queueable steps that anyone submits come right after it, before all that wait already.
  virtual bool SelfQueue() const = 0;
  // Milliseconds after which a queueable step that runs on counts as stuck.
  virtual int StuckAfter() const = 0;
};

// Hands a step to the runner, ActionController: Run(ActionShowPopup::Create(POPUPS.SETTING_POPUP));
void Run(const ActionPtr& action);
