#pragma once
// A tab below the lobby.

#include "engine/Component.h"

class LobbyFooterButton : public engine::Component {
 public:
  void OnSelected();
  void Deselected() { SelectedLayer->SetActive(false); }
  void SetShineLayer(bool show) { ShineLayer->SetActive(show); }
  void ToggleLock(bool isLocked) { LockImg->SetActive(isLocked); }

 private:
  engine::Ref<engine::Entity> SelectedLayer, ShineLayer, LockImg;

  FIELDS(SelectedLayer, ShineLayer, LockImg)
};
