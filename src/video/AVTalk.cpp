#include "video/AVTalk.h"

#include "engine/Service.h"
#include "foundation/QJLogger.h"
#include "video/AVTalkAgora.h"

namespace {

struct Slot : engine::System {
  std::unique_ptr<AVTalk> instance;
};

void Note(std::string_view text) { QJLogger::Log(fmt::format("AVTalk: {}", text)); }

}  // namespace

AVTalk* AVTalk::Get() { return engine::The<Slot>().instance.get(); }

void AVTalk::Init(const std::string& provider, const std::string& sdkAppId, const std::string& pid) {
  if (AVTalk* talk = Get()) {
    Note("AVTalk already instantiated.");
    if (talk->provider_) talk->provider_->setPid(pid);
    return;
  }
  auto talk = std::make_unique<AVTalk>();
  if (provider == AVTalkAgora::kName) talk->provider_ = AVTalkAgora::Create(sdkAppId, pid);
  Note(talk->provider_ ? "Inited AVTalk with Agora ...." : "No Provider found for AVTalk, not initializing..");
  engine::The<Slot>().instance = std::move(talk);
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
  if (provider_) provider_->JoinChannel(profile, mediaOptions);
}
void AVTalk::LeaveChannel() { provider_ ? provider_->LeaveChannel() : Note("Leave channel called but no provider"); }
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
