#include "actions/AbstractAction.h"

#include "actions/ActionController.h"
#include "foundation/QJLogger.h"

std::string AbstractAction::GetName() const { return engine::ShortTypeName(typeid(*this)); }

void AbstractAction::Initialize(const ActionOnComplete& onComplete, const engine::Ref<ComponentHolder>& gameHolder,
                                const engine::Ref<LobbyComponentHolder>& lobbyHolder,
                                const engine::Ref<LoadingComponentHolder>& loadingHolder) {
  onTaskCompletion_ = onComplete;
  gameHolder_ = gameHolder;
  lobbyHolder_ = lobbyHolder;
  loadingHolder_ = loadingHolder;
}

void AbstractAction::OnStateChangeEvent(const EventArgs& args) {
  if (traits_.leavesOnBoardReset && dynamic_cast<const ResetBoardEventArgs*>(&args))
    ActionController::Instance().RemoveActionFromQueue(*this);
}

void AbstractAction::OnComplete() {
  if (IsQueueable()) onTaskCompletion_(*this);
}

void AbstractAction::Log(std::string_view text) const { QJLogger::Log(GetName().append(text)); }
