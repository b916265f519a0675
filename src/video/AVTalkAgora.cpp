#include "video/AVTalkAgora.h"

#include "engine/Entity.h"
#include "engine/Image.h"
#include "engine/Service.h"
#include "foundation/QJLogger.h"
#include "foundation/Telemetry.h"

using engine::VideoChat;

namespace {

VideoChat& Service() { return engine::The<VideoChat>(); }
void NoteCall(std::string_view text) { QJLogger::Log(fmt::format("AVTalk: {}", text)); }

}  // namespace

std::shared_ptr<AVTalkAgora> AVTalkAgora::Create(const std::string& sdkAppId, const std::string& pid) {
  auto made = std::make_shared<AVTalkAgora>();
  made->myPid_ = pid;
  Service().Start(sdkAppId, pid);
  made->Listen();
  return made;
}

AVTalkAgora::~AVTalkAgora() {
  VideoChat& service = Service();
  service.Stop();
  auto forget = [this](auto&... events) { (events.RemoveOwner(this), ...); };
  forget(service.OnJoined, service.OnLeft, service.OnOtherJoined, service.OnAccountKnown, service.OnOtherLeft,
         service.OnSoundMuted, service.OnPictureMuted, service.OnPicture, service.OnSoundOnly, service.OnVolume,
         service.OnTrouble);
}

void AVTalkAgora::Listen() {
  VideoChat& service = Service();
  service.OnJoined.Add(this, [this] { OnJoin(VideoChat::kSelf); });
  service.OnLeft.Add(this, &AVTalkAgora::OnLeft);
  service.OnOtherJoined.Add(this, &AVTalkAgora::OnJoin);
  service.OnAccountKnown.Add(this, &AVTalkAgora::OnJoin);
  service.OnOtherLeft.Add(this, &AVTalkAgora::OnOtherLeft);
  service.OnSoundMuted.Add(
      this, [this](Number who, bool isMuted) { Tell(who, &IChannelCallbacks::OnRemotePlayerMuteAudio, isMuted); });
  service.OnPictureMuted.Add(
      this, [this](Number who, bool isMuted) { Tell(who, &IChannelCallbacks::OnRemotePlayerMuteVideo, isMuted); });
  service.OnPicture.Add(this, &AVTalkAgora::OnPicture);
  service.OnSoundOnly.Add(this, &AVTalkAgora::OnSoundOnly);
  service.OnVolume.Add(this, &AVTalkAgora::OnVolume);
  service.OnTrouble.Add(this, &AVTalkAgora::OnTrouble);
}

// ---- What the table asks for

void AVTalkAgora::SetVideoConfig() {
  Service().SetQuality({.width = 120, .height = 120, .framesPerSecond = 15, .kilobits = 50});
}

void AVTalkAgora::StartPreview(const ChannelProfile& profile) {
  channelProfile_ = profile;
  Service().StartPreview();
}
void AVTalkAgora::StopPreview() {
  ClearVideo(VideoChat::kSelf);
  Service().StopPreview();
}

void AVTalkAgora::JoinChannel(const ChannelProfile& profile, const VideoChat::Choice& mediaOptions) {
  channelProfile_ = profile;
  const auto key = profile.channelKeys.find(ChannelProfile::KEY_CHANNEL);
  Service().Join(key == profile.channelKeys.end() ? "" : key->second, profile.channelName, mediaOptions);
  NoteCall("Channel join (" + profile.channelName + ")");
}

void AVTalkAgora::LeaveChannel() {
  Service().Leave();
  ClearVideo(VideoChat::kSelf);
}

void AVTalkAgora::MuteRemoteAudio(const std::string& pid, bool isMuted) {
  if (const Number who = Service().Find(pid)) Service().MuteSound(who, isMuted);
}
void AVTalkAgora::MuteRemoteVideo(const std::string& pid, bool isMuted) {
  if (const Number who = Service().Find(pid)) Service().MutePicture(who, isMuted);
}
void AVTalkAgora::MuteLocalAudio(bool isMuted) { Service().MuteSound(VideoChat::kSelf, isMuted); }
void AVTalkAgora::MuteLocalVideo(bool isMuted) { Service().MutePicture(VideoChat::kSelf, isMuted); }

// ---- What happens in the channel

void AVTalkAgora::OnJoin(Number who) {
  const std::string pid = PidOf(who);
  if (pid.empty()) return;  // his account follows
  Count("dadur.c.av.onuserjoin", pid);
  NoteCall("ChannelCallback : OnPlayerJoined : " + pid);
  ShowVideo(who);
  Tell(who, &IChannelCallbacks::OnPlayerJoined);
}

void AVTalkAgora::OnLeft(int seconds) {
  Count("dadur.c.av.onleave", std::to_string(seconds));
  Tell(VideoChat::kSelf, &IChannelCallbacks::OnPlayerLeft);
  channelProfile_.reset();
}

void AVTalkAgora::OnOtherLeft(Number who, const std::string& reason) {
  Count("dadur.c.av.onuseroffline.remote", PidOf(who), reason);
  ClearVideo(who);
  Tell(who, &IChannelCallbacks::OnPlayerLeft);
}

void AVTalkAgora::OnPicture(Number who, VideoChat::Picture state) {
  if (!channelProfile_) return;
  if (state == VideoChat::Picture::Captured) {
    if (!channelProfile_->isLocalVideoPreviewEnabled) return;
    ShowVideo(VideoChat::kSelf);
    if (IChannelCallbacks* table = channelProfile_->channelCallbacks) table->OnLocalVideoPreviewShown();
    return;
  }
  if (who != VideoChat::kSelf)
    Tell(who, &IChannelCallbacks::OnRemotePlayerConnectionLost, state == VideoChat::Picture::Frozen);
  if (state == VideoChat::Picture::Flowing) Tell(who, &IChannelCallbacks::OnPlayerShowVideo, true);
}

void AVTalkAgora::OnSoundOnly(Number who, bool isSoundOnly) {
  if (who != VideoChat::kSelf) return Tell(who, &IChannelCallbacks::OnRemoteFallback, isSoundOnly);
  if (channelProfile_ && channelProfile_->channelCallbacks)
    channelProfile_->channelCallbacks->OnLocalFallback(isSoundOnly);
}

void AVTalkAgora::OnVolume(const std::vector<VideoChat::Speaker>& speakers) {
  constexpr int kSpeaks = 63;  // of 255
  for (const VideoChat::Speaker& one : speakers)
    if (const std::string pid = PidOf(one.who);
        one.volume > kSpeaks && !pid.empty() && activePlayers_.insert(pid).second)
      Count("dadur.c.av.onuseractivity", pid);
}

void AVTalkAgora::OnTrouble(VideoChat::Trouble trouble) {
  constexpr const char* kEvents[] = {"dadur.c.av.OnConnectionInterrupted", "", "dadur.c.av.OnConnectionBanned",
                                     "dadur.c.av.OnRequestToken"};
  if (const char* event = kEvents[static_cast<int>(trouble)]; *event) Count(event);
}

// ---- Who is who

std::string AVTalkAgora::PidOf(Number who) const { return who == VideoChat::kSelf ? myPid_ : Service().Account(who); }

engine::Ref<engine::Image> AVTalkAgora::ViewOf(Number who) const {
  const std::string pid = PidOf(who);
  if (pid.empty() || !channelProfile_ || !channelProfile_->getRawImageGOForUser) return nullptr;
  return channelProfile_->getRawImageGOForUser(pid);
}

void AVTalkAgora::ShowVideo(Number who) {
  const engine::Ref<engine::Image> view = ViewOf(who);
  if (!view) return;
  view->entity().SetActive(true);
  Service().Show(who, view);
}

void AVTalkAgora::ClearVideo(Number who) {
  if (const engine::Ref<engine::Image> view = ViewOf(who)) view->entity().SetActive(false);
  Service().Show(who, nullptr);
}

template <class F, class... Args>
void AVTalkAgora::Tell(Number who, F function, Args... args) const {
  const std::string pid = PidOf(who);
  IChannelCallbacks* table = channelProfile_ ? channelProfile_->channelCallbacks : nullptr;
  if (table && !pid.empty()) (table->*function)(pid, args...);
}

void AVTalkAgora::Count(const char* event, const std::string& value, const std::string& reason) const {
  Telemetry::Count({"debug", 1, event, "agora", channelProfile_ ? channelProfile_->channelName : "", value, reason});
}
