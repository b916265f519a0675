#pragma once
// The way out of a game that teaches: a button, or a line in the menu, which is this layer's own. The usual one is
// hidden meanwhile.

#include "engine/Component.h"

class BurgerMenu;
class PopUp;

class SkipTutorialFtue : public engine::Component {
 public:
  void SetActive(bool active);
  void OnSkipTutorialButtonClick();
  void ToggleBurgerMenuOfSkipLayer();  // by the back key

 protected:
  void OnCreate() override;

 private:
  bool LeadsBackToLobby() const { return variant_ == 3; }
  void StartNextGame(const engine::Ref<PopUp>& popup);
  void GoToLobby();

  engine::Ref<::BurgerMenu> BurgerMenu;
  engine::Ref<engine::Entity> SkipButton;
  int variant_ = 0;

  OPERATIONS(OnSkipTutorialButtonClick)
  FIELDS(BurgerMenu, SkipButton)
};
