#pragma once
// A popup that lies on the board alone while the game goes on: dice roll beside it. See assets/board/TablePanel.xml.

#include "lobby/PopupBase.h"

namespace engine {
class CanvasGroup;
}

class TablePanel : public PopupBase, public IPopupEnable {
 public:
  void OnPopupEnable() override;  // overrides call it

 protected:
  void OnCreate() override;
  void OnDestroy() override;
  virtual bool CloseInner() { return false; }  // by the back key: what is open on the panel itself

 private:
  void OnBackKey();
  void FollowBoard();

  engine::Ref<engine::CanvasGroup> content_;
  engine::Vec2 place_;  // on a board in the middle of the screen
  engine::Vec2 shift_;
  float rise_ = 60, riseSeconds_ = 0.25f;

  FIELDS(content_, rise_, riseSeconds_)
};
