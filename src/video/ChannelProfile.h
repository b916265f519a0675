#pragma once
// What a table tells the talk service about a channel, and what it hears of it.

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/Object.h"

namespace engine {
class Image;
}

enum class AVProviderType { Agora, Vivox };  // there is none of the second

// Players are told by their pids.
class IChannelCallbacks {
 public:
  virtual ~IChannelCallbacks() = default;
  virtual void OnPlayerJoined(const std::string& pid) = 0;  // once or twice for each
  virtual void OnPlayerLeft(const std::string& pid) = 0;
  virtual void OnRemotePlayerMuteAudio(const std::string& pid, bool isMuted) = 0;
  virtual void OnRemotePlayerMuteVideo(const std::string& pid, bool isMuted) = 0;
  virtual void OnPlayerMute(const std::string& pid) = 0;  // by the player here, also himself: sound and picture
  virtual void OnPlayerUnMute(const std::string& pid) = 0;
  virtual void OnPlayerActivity(const std::string& pid, double range) = 0;  // how loud he is, up to 1
  virtual void OnActiveSpeaker(const std::string& pid) = 0;
  virtual void OnLocalFallback(bool isAudioOnly) = 0;
  virtual void OnRemoteFallback(const std::string& pid, bool isAudioOnly) = 0;
  virtual void OnConnectionLost() = 0;
  virtual void OnRemotePlayerConnectionLost(const std::string& pid, bool isConnectionLost) = 0;
  virtual void OnPlayerShowVideo(const std::string& pid, bool isCallback) = 0;  // the first picture of him is there
  virtual void OnLocalVideoPreviewShown() = 0;
};

// Of one join or one preview.
struct ChannelProfile {
  bool audioEnabled = true, videoEnabled = false;
  bool localAudioEnabled = true;  // the microphone, where no other choice is made
  bool isLocalVideoPreviewEnabled = false;
  std::string channelName;
  std::map<std::string, std::string> channelKeys;
  IChannelCallbacks* channelCallbacks = nullptr;
  std::function<engine::Ref<engine::Image>(const std::string& pid)> getRawImageGOForUser;  // may give none

  std::optional<AVProviderType> providerType;

  static constexpr const char* KEY_CHANNEL = "channelKey";  // the token, which no log may show
  static constexpr const char* KEY_PROVIDER = "provider";   // its name, where no type is given
  static constexpr const char* KEY_AGORA_SDK_ID = "agoraSdkAppId";
  static constexpr const char* SDK_AGORA = "Agora";
  static constexpr const char* SDK_Vivox = "Vivox";

  std::string Key(const char* name) const {
    const auto found = channelKeys.find(name);
    return found == channelKeys.end() ? "" : found->second;
  }
  std::optional<AVProviderType> GetProviderType() const {
    if (providerType) return providerType;
    const std::string name = Key(KEY_PROVIDER);
    if (name == SDK_AGORA) return AVProviderType::Agora;
    return name == SDK_Vivox ? std::optional(AVProviderType::Vivox) : std::nullopt;
  }
};
