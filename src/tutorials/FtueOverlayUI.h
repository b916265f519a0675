#pragma once
// Draws what games with one die teach, and where the hints beside the cells are switched off.

#include "engine/Component.h"

class FtueStage;

class FtueOverlayUI : public engine::Component {
 public:
  void ShowDiceMask();
  void ShowPawnMask();  // over the player's nest
  void ShowTurnOffHintsMask();
  void HidePopup();
  void OnFTUEOverLayClicked();

 private:
  engine::Ref<FtueStage> stage_;

  OPERATIONS(OnFTUEOverLayClicked)
  FIELDS(stage_)
};
