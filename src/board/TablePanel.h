#pragma once
// A popup that lies on the board alone while the game goes on: dice roll beside it. See assets/board/TablePanel.xml.

#include "engine/Picture.h"
#include "popups/PopupBase.h"

namespace engine {
class CanvasGroup;
}

// A button that stays pressed while its panel is open.
class PanelButton : public engine::Component {
 protected:
  void OnEnable() override;

 private:
  void OnPopup(const std::string& name, int state);

  std::string panel_;
  engine::Sprite pressed_;

  FIELDS(panel_, pressed_)
};

class TablePanel : public PopupBase, public IPopupEnable {
 public:
  void OnPopupEnable() override;  // overrides call it

 protected:
  void OnCreate() override;
  void OnDestroy() override;
  virtual bool CloseInner() { return false; }  // by the back key: what is open on the panel itself

 private:
  void OnBackKey();
  void HideOthers() const;
  void FollowBoard();

  engine::Ref<engine::CanvasGroup> content_;
  engine::Vec2 place_;  // on a board in the middle of the screen
  engine::Vec2 shift_;
  float scale_ = 1;  // of the board, which wide screens show larger
  float rise_ = 60, riseSeconds_ = 0.25f;

  FIELDS(content_, rise_, riseSeconds_)
};
