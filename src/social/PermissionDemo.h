#pragma once
// Asks for the microphone and the camera, which a table with voice and video needs.

#include "foundation/AbstractController.h"

class PermissionDemo : public AbstractController<PermissionDemo> {
 public:
  // Tells whether the player has granted the microphone, and whether the camera, whatever he was asked for. One that
  // comes while he is being asked takes over his answer.
  using Answer = engine::Callback<bool, bool>;
  void RequestMultiplePermissions(Answer answer);
  void RequestMicrophonePermission(Answer answer);
  void RequestCameraPermission(Answer answer);

  static bool HasMicrophone();
  static bool HasCamera();

 private:
  void Request(const std::vector<std::string>& permissions, Answer answer);
  void AskNext();

  Answer permissionCallback_;
  std::vector<std::string> permissions_;  // still to ask for, the last one first
  std::vector<std::string> all_;          // of this request
  bool isAsking_ = false;
};
extern template void AbstractController<PermissionDemo>::Make();
