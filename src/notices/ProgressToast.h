#pragma once
// The base of the toasts that tell of progress: slides in from above, rests for a moment and leaves. Its view fills
// itself in Initialize. Touches go through it. Its template:
//
//   <entity name="QuestProgressNotification" rect="fill">
//     <Canvas/><CanvasGroup/>
//     <PopupComponent Content="Content" thisCanvas="." thisCanvasGroup="."/>
//     <QuestProgressNotification .../>
//     <entity name="Content" rect="top 1200x244">...</entity>      with the room that it keeps above

#include "popups/NotifcationUI.h"
#include "popups/PopupBase.h"

class ProgressToast : public PopupBase, public INotifcationUI, public IPopupDisable {
 public:
  void SlideIn() override;  // once it is shown
  engine::Ref<engine::Entity> GetGameObject() const override { return entity(); }
  void OnPopupDisable() override;

 protected:
  void OnCreate() override;   // overrides call the base
  virtual void OnSlidIn() {}  // it rests now

 private:
  void Rest();
  void SlideOut();
};

// How far below the upper edge of the screen a notice stops: under a notch, and in a game under the ad.
float RoomAbove();
