#pragma once
// Every sound of the app: named channels in two groups, music and effects.

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Scenes.h"
#include "engine/Sound.h"
#include "engine/Template.h"
#include "foundation/Sounds.h"

namespace engine {
class Bundle;
}

// Sounds that are stopped and muted together. They overlap; a channel is never busy.
class SoundChannel : public engine::Component {
 public:
  void Init(std::string_view name, std::string_view mixerGroup);
  const std::string& ChannelName() const { return channelName_; }

  // With `start` or `end` only that stretch of the clip, in seconds. None when it could not be made.
  engine::Ref<engine::AudioSource> PlayAudio(const engine::Clip& audio, bool isLoop, float start = 0, float end = 0,
                                             float pitch = 1);
  void StopAllAudio();
  void MuteChannel(bool isMuted);  // what plays now; later sounds are heard

 private:
  engine::Routine RemoveAfter(engine::Ref<engine::AudioSource> source, double seconds);
  void Remove(const engine::Ref<engine::AudioSource>& source);

  std::string channelName_;
  std::string group_;
  std::vector<engine::Ref<engine::AudioSource>> audioSources_;

  FIELDS()
};

// The switches for music and effects act on the mixer alone: what is switched off plays on in silence.
class SoundManager : public engine::Component {
 public:
  using Source = engine::Ref<engine::AudioSource>;

  static SoundManager& Instance();

  // Each makes its channel when there is none of that name yet: the first two in the music group, the others in the
  // effects group, where it then stays. They return the new source.
  Source PlayBGMusic(std::string_view audioName, std::string_view channelName, bool isLoop);
  Source PlayMusic(std::string_view audioName, std::string_view channelName, bool isLoop);
  Source PlaySound(std::string_view audioName, std::string_view channelName, float pitch = 1);
  Source PlaySound(const engine::Clip& clip, std::string_view channelName, float start, float end);
  Source PlaySound(const engine::Clip& clip, std::string_view channelName, bool loop);
  Source PlayOneShotSound(std::string_view audioName, const engine::Bundle* bundle, std::string_view channelName);

  void StopChannel(std::string_view channelName);
  void StopMusic();
  void StopAllSfx();
  void StopPlayingOneShot() { StopAllSfx(); }
  void StopAllSounds();
  void MuteChannel(std::string_view channelName, bool isMuted);

  void SetSoundFxState(bool enabled);
  void SetMusicState(bool enabled);
};
