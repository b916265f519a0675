#pragma once
// The button at another player's seat that silences him.

#include <string>

#include "engine/Component.h"

class MuteComponent : public engine::Component {
 public:
  void initializeMuteLayer(int index, bool isOffline);
  void setMuteLayer();  // follows whether he is muted
  void buttonClick();

 private:
  std::string Pid() const;  // of who sits there now; empty for nobody

  engine::Ref<engine::Entity> MuteUnmuteParentLayer, MuteIconLayer, UnmuteIconLayer;
  int index_ = -1;

  OPERATIONS(buttonClick)
  FIELDS(MuteUnmuteParentLayer, MuteIconLayer, UnmuteIconLayer)
};
