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
  // `mixerGroup` is the mixer parameter that its sounds follow.
  void Init(std::string_view name, std::string_view mixerGroup);
  const std::string& ChannelName() const { return entity().Name(); }

  // With `start` or `end` only that stretch of the clip, in seconds. A sound without a clip is gone at once.
  engine::Ref<engine::AudioSource> PlayAudio(const engine::Clip& audio, bool isLoop, float start = 0, float end = 0,
                                             float pitch = 1);
  void StopAllAudio();
  void MuteChannel(bool isMuted);  // what is there now; later sounds are heard

 private:
  std::string group_;
  std::vector<engine::Ref<engine::AudioSource>> audioSources_;
};

// The switches for music and effects act on the mixer alone: what is switched off plays on in silence.
class SoundManager : public engine::Component {
 public:
  using Source = engine::Ref<engine::AudioSource>;

  static SoundManager& Instance();

  // Each returns the new source, and makes the channel when there is none of that name yet: the first two in the music
  // group, the others in the effects group, where it then stays.
  Source PlayBGMusic(std::string_view audioName, std::string_view channelName, bool isLoop);
  Source PlayMusic(std::string_view audioName, std::string_view channelName, bool isLoop);
  Source PlaySound(std::string_view audioName, std::string_view channelName, float pitch = 1);
  Source PlaySound(const engine::Clip& clip, std::string_view channelName, float start, float end);
  Source PlaySound(const engine::Clip& clip, std::string_view channelName, bool loop);
  Source PlayOneShotSound(std::string_view audioName, engine::Bundle* bundle, std::string_view channelName);

  void StopChannel(std::string_view channelName);
  void StopMusic();
  void StopAllSfx();
  void StopPlayingOneShot() { StopAllSfx(); }
  void StopAllSounds();
  void MuteChannel(std::string_view channelName, bool isMuted);

  void SetSoundFxState(bool enabled);
  void SetMusicState(bool enabled);

 protected:
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  using Channels = std::vector<engine::Ref<SoundChannel>>;

  SoundChannel& Channel(std::string_view name, bool isMusic);
  SoundChannel* FindChannel(std::string_view name) const;
  const engine::Clip& FindClip(std::string_view name);
  Source PlayClip(const engine::Clip& clip, std::string_view channelName, bool loop, float start, float end);
  void OnSceneLoaded();

  engine::Clip bgMusicClip_;
  engine::Template soundChannelTemplate_;
  // Found so far, until the next scene load; none for a name without a clip, which is not looked for again.
  std::map<std::string, engine::Clip, std::less<>> soundCache_;
  Channels sfxChannels_, musicChannels_;

  FIELDS(bgMusicClip_, soundChannelTemplate_)
};

// An effect of the interface: PlaySound(SOUNDS::CLICK_1)
inline void PlaySound(std::string_view audioName) { SoundManager::Instance().PlaySound(audioName, SOUNDPOOL::COMMON); }
// One of the game itself, or what should sound like it
inline void PlayInGame(std::string_view audioName) { SoundManager::Instance().PlaySound(audioName, SOUNDPOOL::GAME); }
