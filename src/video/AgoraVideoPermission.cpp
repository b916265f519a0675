#include "video/AgoraVideoPermission.h"

#include "engine/Entity.h"
#include "video/AgoraSetup.h"

COMPONENT(AgoraVideoPermission)

engine::Ref<AgoraVideoPermission> AgoraVideoPermission::Instance() {
  return engine::FindObject<AgoraVideoPermission>();
}

void AgoraVideoPermission::AskForVideoAudioPermissions(const PermissionDemo::Answer& callback) {
  AgoraSetup::Count("permission_ask");
  if (!PermissionDemo::HasMicrophone()) AgoraSetup::Count("audio_permission");
  PermissionDemo::Instance().RequestMicrophonePermission({this, [=, this](bool, bool) { AskForVideo(callback); }});
}

void AgoraVideoPermission::AskForVideo(const PermissionDemo::Answer& callback) {
  if (!PermissionDemo::HasCamera()) AgoraSetup::Count("video_permission");
  PermissionDemo::Instance().RequestCameraPermission(callback);
}
