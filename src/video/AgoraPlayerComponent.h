#pragma once
// The video of a player: his picture, or why there is none, and what can be switched. One stands at each seat of a
// table with video, and one in the preview before it.

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"

class PlayerComponent;
class ProfilePicComponent;
class VideoSwitch;
namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

class AgoraPlayerComponent : public engine::Component {
 public:
  using Object = engine::Ref<engine::Entity>;

  std::string Pid;
  int Index = -1;               // of the player
  bool IsInTheChannel = false;  // as the service tells

  void Init(const std::string& pid, int index);
  void SetColor(const engine::Color& color);
  const engine::Ref<engine::Image>& RawImage() const { return rawImage; }

  // ---- At a seat
  void ShowPlace(bool hasVideo);     // whether this is a table with video
  void ShowContainer(bool isShown);  // the video in place of the seat's own picture
  bool IsVideoShown() const { return isVideoShown_; }
  void SetVideoShown(bool isShown) { isVideoShown_ = isShown; }
  void SetGiftNode(bool isActive);
  void SetJoinLeave(bool isIn, bool isInteractable);  // of the local player

  // ---- What covers the picture; of several the last one here is seen
  void SetConnectingScreen(bool isShown) { SetScreen(connectingScreen, isShown); }
  void SetDisconnectingScreen(bool isShown) { SetScreen(disconnectingScreen, isShown); }
  void SetMuteScreen(bool isShown) { SetScreen(mutedScreen, isShown); }
  void SetAudioOnlyScreen(bool isShown) { SetScreen(audioOnlyScreen, isShown); }
  void SetReconnectingScreen(bool isShown) { SetScreen(reconnectingScreen, isShown); }
  void SetNotSharingVideoScreen(bool isShown) { SetScreen(notSharingVideoScreen, isShown); }
  void SetOfflineScreen(bool isShown) { SetScreen(offlineScreen, isShown); }
  engine::Routine ActivateLoadingScreen();

  // ---- Microphone and camera of the local player, and what others have switched off themselves
  void ShowSwitches(bool isSoundOn, bool isPictureOn);
  void SetAudioVideoInteractable(bool hasAudioPermissions, bool hasVideoPermissions);
  void MuteSelfAudio(bool isMuted);
  void MuteSelfVideo(bool isMuted);
  bool IsPictureOff() const;  // by him or by the player here

  void ResetVideoContainer();

  void OnSoundPressed();
  void OnPicturePressed();
  void OnExitPressed();
  // The small menu takes the place of the switches, and they its place.
  void OnClickExitButton() { ShowMuteMenu(true); }
  void OnClickMuteMenu() { ShowMuteMenu(false); }

 protected:
  void OnCreate() override;

 private:
  void StandBetweenSeats();
  void MakeRoom(bool hasVideo);
  void PlaceFlag();
  static void SetScreen(const Object& screen, bool isShown);
  void ShowMuteMenu(bool isShown);
  bool IsLocal() const;
  void MuteRemotePlayerAudio();
  void MuteRemotePlayerVideo();

  Object videoContainer;
  engine::Ref<engine::Image> rawImage, containerBorder;
  Object connectingScreen, disconnectingScreen, mutedScreen, audioOnlyScreen, notSharingVideoScreen, reconnectingScreen,
      offlineScreen, loadingScreen;
  engine::Ref<VideoSwitch> audioMuteButton, videoMuteButton;
  Object audioRemoteSelfMute_;  // the sign that he has switched off his microphone
  Object giftNode_;             // the seat's gift sign
  Object muteMenu, exitButton;
  std::vector<Object> muteContainer;  // the switches
  engine::Ref<engine::Button> joinLeaveButton_;
  engine::Ref<engine::Label> joinLeaveText_;
  engine::Ref<::ProfilePicComponent> profilePicComponent;

  // Of the seat: its ground makes room, and what lies below is moved.
  engine::Ref<PlayerComponent> seat;
  std::vector<Object> lowered;
  float lowerBy_ = 0;  // by a video
  Object hand;         // that points at the dice
  Object flagPlace_;   // on the rim of the video

  float loweredBy_ = 0, handAside_ = 0;  // at this table
  bool isVideoShown_ = false, hasMutedPicture_ = false;

  OPERATIONS(OnSoundPressed, OnPicturePressed, OnExitPressed, OnClickExitButton, OnClickMuteMenu)
  FIELDS(videoContainer, rawImage, containerBorder, connectingScreen, disconnectingScreen, mutedScreen, audioOnlyScreen,
         notSharingVideoScreen, reconnectingScreen, offlineScreen, loadingScreen, audioMuteButton, videoMuteButton,
         audioRemoteSelfMute_, giftNode_, muteMenu, exitButton, muteContainer, joinLeaveButton_, joinLeaveText_,
         profilePicComponent, seat, lowered, lowerBy_, hand, flagPlace_)
};
