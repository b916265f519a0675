#include "actions/HighlightSteps.h"

#include "actions/AbstractAction.h"

ActionPtr ActionStopTileHighlight::Create() {
  return AtOnce("ActionStopTileHighlight", [] {});
}
