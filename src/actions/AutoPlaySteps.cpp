#include "actions/AutoPlaySteps.h"

#include "actions/AbstractAction.h"

ActionPtr ActionCheckAndDoAutoMove::Create(int index, PawnHighlightMap pawnHighlight, std::vector<int> diceValues) {
  return Queued("ActionCheckAndDoAutoMove", [] {});
}

ActionPtr ActionAutoBot::Create(int userIndex, bool autoBotOn) {
  return AtOnce("ActionAutoBot", [] {});
}
