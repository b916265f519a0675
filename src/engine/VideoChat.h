#pragma once
// The service by which players see and hear each other. Who is in the same channel meets there. It knows players by
// their accounts, and calls them by numbers; 0 is the player at this device.

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/Event.h"
#include "engine/World.h"

namespace engine {

class Image;

class VideoChat : public System {
 public:
  static std::unique_ptr<VideoChat> Desktop();

  using Number = std::uint32_t;
  static constexpr Number kSelf = 0;

  // What is sent and taken from the start on.
  struct Choice {
    bool hearsOthers = true, seesOthers = true, isHeard = true, isSeen = true;
  };
  struct Quality {
    int width = 0, height = 0;  // pixels
    int framesPerSecond = 0, kilobits = 0;
  };

  // How the others are heard, and he by them.
  struct Sound {
    enum class Profile { Speech, Music } profile = Profile::Speech;
    enum class Scenario { Talk, Game } scenario = Scenario::Talk;
    int speakerVolume = 100, microphoneVolume = 100;  // up to 255
    bool isOnSpeaker = true;                          // at first; else it takes the earpiece
    bool isAloneOnPoorLine = false;                   // pictures stop rather than freeze, own ones and others'
  };
  enum class DeviceKind { Speaker, Microphone };

  virtual void Start(const std::string& appId) = 0;
  virtual void Stop() = 0;                                // everything, and nothing is told any more
  virtual void Register(const std::string& account) = 0;  // of the player at this device, before he joins
  virtual void SetQuality(const Quality& quality) = 0;
  virtual void SetSound(const Sound& sound) = 0;
  virtual void UseSpeaker(bool isOn) = 0;
  virtual void Choose(DeviceKind kind, const std::string& device) = 0;

  // A second join while in a channel changes nothing.
  virtual void Join(const std::string& token, const std::string& channel, const Choice& choice) = 0;
  virtual void Leave() = 0;
  virtual void StartPreview() = 0;  // of the own camera
  virtual void StopPreview() = 0;

  // Of others, only for this player; his own for everybody.
  virtual void MuteSound(Number who, bool isMuted) = 0;
  virtual void MutePicture(Number who, bool isMuted) = 0;

  virtual std::string Account(Number who) const = 0;             // empty while it is unknown
  virtual Number Find(const std::string& account) const = 0;     // kSelf for nobody else
  virtual void Show(Number who, const Ref<Image>& picture) = 0;  // none: he is drawn nowhere

  enum class Picture { Captured, Flowing, Frozen };
  enum class Trouble { Interrupted, Lost, Banned, TokenRunsOut };
  struct Speaker {
    Number who;
    int volume;  // up to 255
  };
  enum class Route { Earpiece, Speaker, Headset };

  Event<> OnJoined;
  Event<int> OnLeft;  // after so many seconds
  Event<Number> OnOtherJoined, OnAccountKnown;
  Event<Number, const std::string&> OnOtherLeft;     // and why
  Event<Number, bool> OnSoundMuted, OnPictureMuted;  // another one his own
  Event<Number, Picture> OnPicture;
  Event<Number, bool> OnSoundOnly;                   // the line is too slow for pictures, or no longer
  Event<const std::vector<Speaker>&, int> OnVolume;  // and that of all together
  Event<Number> OnActiveSpeaker;                     // who speaks loudest now
  Event<Route> OnRoute;
  Event<DeviceKind, const std::string&, bool> OnDevice;  // whether it is ready
  Event<Trouble> OnTrouble;
};

}  // namespace engine
