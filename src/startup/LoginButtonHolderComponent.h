#pragma once
// The login screen of the loading scene.

#include "engine/Component.h"

class LoadingBar;

class LoginButtonHolderComponent : public engine::Component {
 public:
  void ShowLoadingSlider();
  void HideLoadingSlider();
  void UpdateLoadingPercentage(float percentageToAdd);

 private:
  engine::Ref<LoadingBar> loadingBar_;

  FIELDS(loadingBar_)
};
