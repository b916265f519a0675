#pragma once
// The talk service: by it the players of a private table see and hear each other. There is one from the first use at a
// table, or the preview before it, until the table shuts it down.

#include <memory>
#include <string>

#include "engine/VideoChat.h"
#include "video/ChannelProfile.h"

class IAVTalkProvider {
 public:
  virtual ~IAVTalkProvider() = default;
  virtual void setPid(const std::string& pid) = 0;
  virtual void SetVideoConfig() = 0;
  virtual void StartPreview(const ChannelProfile& profile) = 0;
  virtual void StopPreview() = 0;
  virtual void JoinChannel(const ChannelProfile& profile, const engine::VideoChat::Choice& mediaOptions) = 0;
  virtual void LeaveChannel() = 0;
  virtual void MuteRemoteAudio(const std::string& pid, bool isMuted) = 0;
  virtual void MuteRemoteVideo(const std::string& pid, bool isMuted) = 0;
  virtual void MuteLocalAudio(bool isMuted) = 0;
  virtual void MuteLocalVideo(bool isMuted) = 0;
};

class AVTalk {
 public:
  static AVTalk* Get();  // null for none
  // A second one only takes over the pid.
  static void Init(const std::string& provider, const std::string& sdkAppId, const std::string& pid);
  static void ShutdownIfExists();

  bool isInited() const { return provider_ != nullptr; }
  // Without a provider all of these do nothing.
  void SetVideoConfig();
  void StartPreview(const ChannelProfile& profile);
  void StopPreview();
  void JoinChannelAfterPermissions(const ChannelProfile& profile, const engine::VideoChat::Choice& mediaOptions);
  void LeaveChannel();
  void MuteRemoteAudio(const std::string& pid, bool isMuted);
  void MuteRemoteVideo(const std::string& pid, bool isMuted);
  void MuteLocalAudio(bool isMuted);
  void MuteLocalVideo(bool isMuted);

 private:
  std::shared_ptr<IAVTalkProvider> provider_;
};
