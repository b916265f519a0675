#pragma once
// Tells that neither the camera nor the microphone may be used, and where the player can change that.

#include "popups/PopupBase.h"

class GrantAccessPopup : public PopupBase {
 public:
  // What follows when the player closes it, if that is to happen.
  void Init(const engine::Callback<>& onClose, bool actionApplicability);
  void onClickDestroyAction();

 private:
  engine::Callback<> onCloseClick_;
  bool invokeActionOnClick_ = false;

  OPERATIONS(onClickDestroyAction)
};
