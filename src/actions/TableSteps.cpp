#include "actions/TableSteps.h"

#include "actions/AbstractAction.h"
#include "board/Board.h"
#include "board/ComponentHolder.h"

ActionPtr ActionInitializeBoard::Create(ActionInitializeBoardSource source) {
  return Queued("ActionInitializeBoard", [source](ComponentHolder& game) { game.GetBoard()->InitializeBoard(source); });
}
