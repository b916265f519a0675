#include "video/AVTalk.h"

#include <stdexcept>

#include "engine/Service.h"
#include "foundation/QJLogger.h"
#include "social/PermissionDemo.h"
#include "video/AVTalkAgora.h"

namespace {

struct Slot : engine::System {
  std::unique_ptr<AVTalk> instance;
};

constexpr const char* kTemporaryAppId = "00000000000000000000000000000000";

void Note(std::string_view text) { QJLogger::Log(fmt::format("AVTalk: {}", text)); }

}  // namespace

AVTalk* AVTalk::Get() { return engine::The<Slot>().instance.get(); }

void AVTalk::Init(const std::string& provider, const std::string& sdkAppId, const std::string& pid) {
  if (AVTalk* talk = Get()) {
    Note("AVTalk already instantiated.");
    return talk->setPid(pid);
  }
  if (sdkAppId.empty()) Note("Using temp sdk id, didn't provide - this will be disabled ...");
  auto talk = std::make_unique<AVTalk>();
  talk->setPid(pid);
  if (provider == ChannelProfile::SDK_AGORA)
    talk->ResetProvider(AVTalkAgora::Create(sdkAppId.empty() ? kTemporaryAppId : sdkAppId, pid));
  Note(talk->provider_ ? "Inited AVTalk with Agora ...." : "No Provider found for AVTalk, not initializing..");
  engine::The<Slot>().instance = std::move(talk);
}

void AVTalk::setPid(const std::string& pid) {
  pid_ = pid;
  Note("AVTalk Pid set : " + pid);
  if (provider_) provider_->setPid(pid);
}

std::optional<AVProviderType> AVTalk::GetCurrentProviderType() const {
  return provider_ ? std::optional(provider_->GetProviderType()) : std::nullopt;
}

void AVTalk::ResetProvider(std::shared_ptr<IAVTalkProvider> newProvider) {
  if (provider_ && provider_->GetProviderType() != newProvider->GetProviderType()) provider_->LeaveChannel();
  provider_ = std::move(newProvider);
}

void AVTalk::EnsureCurrentProviderForChannel(const ChannelProfile& profile) {
  const std::optional<AVProviderType> type = profile.GetProviderType();
  if (type && type == GetCurrentProviderType()) return;
  if (type != AVProviderType::Agora) {
    const std::string error =
        fmt::format("AVTalk provider not available for Provider : [{}]", type ? ChannelProfile::SDK_Vivox : "");
    Note(error);
    throw std::logic_error(error);
  }
  provider_ = AVTalkAgora::Create(profile.Key(ChannelProfile::KEY_AGORA_SDK_ID), pid_);
  Note("Inited AVTalk with Agora ....");
}

void AVTalk::CheckPermission(const ChannelProfile& profile) {
  PermissionDemo& permissions = PermissionDemo::Instance();
  if (profile.audioEnabled && !PermissionDemo::HasMicrophone()) permissions.RequestMicrophonePermission({});
  if (profile.videoEnabled && !PermissionDemo::HasCamera()) permissions.RequestCameraPermission({});
}

void AVTalk::JoinChannel(const ChannelProfile& profile, bool shouldCheckPermission) {
  EnsureCurrentProviderForChannel(profile);
  if (shouldCheckPermission) CheckPermission(profile);
  provider_->JoinChannel(profile);
}

void AVTalk::ShutdownIfExists() { engine::The<Slot>().instance = nullptr; }

void AVTalk::SetVideoConfig() {
  if (provider_) provider_->SetVideoConfig();
}
void AVTalk::StartPreview(const ChannelProfile& profile) {
  if (provider_) provider_->StartPreview(profile);
}
void AVTalk::StopPreview() {
  if (provider_) provider_->StopPreview();
}
void AVTalk::JoinChannelAfterPermissions(const ChannelProfile& profile, const engine::VideoChat::Choice& mediaOptions) {
  EnsureCurrentProviderForChannel(profile);
  provider_->JoinChannel(profile, mediaOptions);
}
void AVTalk::LeaveChannel() { provider_ ? provider_->LeaveChannel() : Note("Leave channel called but no provider"); }
void AVTalk::Mute(const std::string& pid) {
  if (provider_) provider_->Mute(pid);
}
void AVTalk::UnMute(const std::string& pid) {
  if (provider_) provider_->UnMute(pid);
}
void AVTalk::MuteRemoteAudio(const std::string& pid, bool isMuted) {
  if (provider_) provider_->MuteRemoteAudio(pid, isMuted);
}
void AVTalk::MuteRemoteVideo(const std::string& pid, bool isMuted) {
  if (provider_) provider_->MuteRemoteVideo(pid, isMuted);
}
void AVTalk::MuteLocalAudio(bool isMuted) {
  if (provider_) provider_->MuteLocalAudio(isMuted);
}
void AVTalk::MuteLocalVideo(bool isMuted) {
  if (provider_) provider_->MuteLocalVideo(isMuted);
}
