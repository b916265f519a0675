#pragma once
// The picture of a player, wherever one is shown. At the table a ring around it runs down with the turn.

#include <string>

#include "engine/Component.h"
#include "engine/Math.h"

class GamePlayer;
namespace engine {
class Image;
}

class ProfilePicComponent : public engine::Component {
 public:
  engine::Event<int> OnTimerEnd;  // of the ring, with the player's index

  void SetProfilePicture(const std::string& snuid, int sn_avatar_id = -1, const std::string& picURL = "");
  void SetColor(const engine::Color& color);  // of the player at the table
  // The frame around it; the border where there is none, or none yet.
  void SetInventoryFrameId(const std::string& frameId);
  void SetInventoryFrameId(const GamePlayer& player);  // the one that he has in use
  void SetIndex(int index) { index_ = index; }
  int GetIndex() const { return index_; }
  void SetOwn(bool isOwn) { isOwn_ = isOwn; }  // of the player at this device, who feels the warnings

  const engine::Ref<engine::Entity>& GetGiftBox() const { return GiftBox; }  // where gifts land; may be none
  void SetCrown();
  void DisableCrown();
  void PlayerLeftOn();
  void PlayerLeftOff();
  void ResetUI();
  void EnableProfileClick() { SetClick(true); }
  void DisableProfileClick() { SetClick(false); }

  // The ring. A time that runs out stays so until it is stopped.
  void ProfilePictureTimer(float duration);  // seconds
  void ProfilePictureStopTimer();
  void UpdateTimer(float newTimer);  // seconds from its start on
  void HideTimer();
  bool IsTimerRunning() const { return isprofileTimer_; }

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  using Group = engine::Ref<engine::Entity>;

  void SetClick(bool on);
  engine::Routine RunDown(float duration);
  engine::Routine FadeTimer();
  engine::Routine Pulse();
  void Warn(float fill);

  engine::Ref<engine::Image> DefaultAvatar, FillImage, Border, Frame;
  Group PlayerLeft, Crown, GiftBox;
  std::string SnUid, SnAvatarId, frameId_;
  int index_ = -1;
  bool isOwn_ = false;
  engine::Color fillImageInitialColor_;
  bool isprofileTimer_ = false;  // it runs, or has run out and was not stopped
  bool isTimerPlaying = false;   // a warning
  float _totalTimeDuration = 0;

  FIELDS(DefaultAvatar, FillImage, Border, Frame, PlayerLeft, Crown, GiftBox, index_)
};
