#include "session/CollectionGameController.h"

#include <set>

#include "actions/ActionController.h"
#include "actions/HudSteps.h"
#include "protocol/PawnMovementInfo.h"

template void AbstractController<CollectionGameController>::Make();

void CollectionGameController::SyncCollectables(const CollectionEventModel& model) {
  auto cells = [](const CollectionEventModel& one) {
    return std::set<int>(one.AllCollectables_.begin(), one.AllCollectables_.end());
  };
  if (cells(model) == cells(model_)) return;
  model_.AllCollectables_ = model.AllCollectables_;
  ActionController::Instance().RunAction(ActionUpdateCollectablesOnBoard::Create());
}

void CollectionGameController::CheckAndRemoveCollectable(const std::vector<PawnProgressInfo>& moves) {
  auto isTaken = [&moves](int cell) {
    return cell >= 1 && std::any_of(moves.begin(), moves.end(),
                                    [cell](const PawnProgressInfo& move) { return move.FinalPos == cell; });
  };
  if (std::erase_if(model_.AllCollectables_, isTaken) > 0)
    ActionController::Instance().RunAction(ActionUpdateCollectablesOnBoard::Create());
}
