#pragma once
// What a table tells the talk service about a channel, and what it hears of it.

#include <functional>
#include <map>
#include <string>

#include "engine/Object.h"

namespace engine {
class Image;
}

// Players are told by their pids.
class IChannelCallbacks {
 public:
  virtual ~IChannelCallbacks() = default;
  virtual void OnPlayerJoined(const std::string& pid) = 0;  // once or twice for each
  virtual void OnPlayerLeft(const std::string& pid) = 0;
  virtual void OnRemotePlayerMuteAudio(const std::string& pid, bool isMuted) = 0;
  virtual void OnRemotePlayerMuteVideo(const std::string& pid, bool isMuted) = 0;
  virtual void OnLocalFallback(bool isAudioOnly) = 0;
  virtual void OnRemoteFallback(const std::string& pid, bool isAudioOnly) = 0;
  virtual void OnRemotePlayerConnectionLost(const std::string& pid, bool isConnectionLost) = 0;
  virtual void OnPlayerShowVideo(const std::string& pid, bool isCallback) = 0;  // the first picture of him is there
  virtual void OnLocalVideoPreviewShown() = 0;
};

// Of one join or one preview.
struct ChannelProfile {
  bool isLocalVideoPreviewEnabled = false;
  std::string channelName;
  std::map<std::string, std::string> channelKeys;
  IChannelCallbacks* channelCallbacks = nullptr;
  std::function<engine::Ref<engine::Image>(const std::string& pid)> getRawImageGOForUser;  // may give none

  static constexpr const char* KEY_CHANNEL = "channelKey";  // the token, which no log may show
};
