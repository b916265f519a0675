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
  engine::Ref<engine::Entity> MuteUnmuteParentLayer, MuteIconLayer, UnmuteIconLayer;
  std::string pid_;

  OPERATIONS(buttonClick)
  FIELDS(MuteUnmuteParentLayer, MuteIconLayer, UnmuteIconLayer)
};
