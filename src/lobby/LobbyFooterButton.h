#pragma once
// A tab below the lobby.

#include "engine/Component.h"

class FeatureNotifComponent;

class LobbyFooterButton : public engine::Component {
 public:
  void OnSelected();
  void SetNotification(int greenCount, int redCount);  // a negative one stays as it is
  void Deselected() { SelectedLayer->SetActive(false); }
  void SetShineLayer(bool show) { ShineLayer->SetActive(show); }
  void ToggleLock(bool isLocked) { LockImg->SetActive(isLocked); }

 private:
  engine::Ref<engine::Entity> SelectedLayer, ShineLayer, LockImg;
  engine::Ref<FeatureNotifComponent> featureNotifComponent_;

  FIELDS(SelectedLayer, ShineLayer, LockImg, featureNotifComponent_)
};
