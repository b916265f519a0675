#pragma once
// The menu of a game: rules, settings, and the way out. It slides down from the top.

#include "engine/Component.h"
#include "engine/Picture.h"
#include "lobby/IRulesView.h"

enum class RuleType : int;
namespace engine {
class Button;
class Image;
}  // namespace engine
class PopUp;

engine::Ref<engine::Entity> RulesPopup();  // of the game that is played; none until there is one
void ShowRulesPopup();

class BurgerMenu : public engine::Component {
 public:
  void OnKeyBackClickedInternal();  // opens or closes it
  bool IsBurgerMenuOpen() const { return !isOpen_; }
  void ShowSkipTutorialAndHideLeave();
  engine::Callback<> m_onSkipTutorialClicked;

  void toggleBurgerMenuInternal();
  void RulesInfoPopup();
  void settingPopup();
  void KeyBackConfirmed();                  // the leave button
  void AskToLeave(bool closesApp = false);  // else it leads to the lobby
  void OnSkipTutorialClicked();
  void PlayOpenSfx();
  void PlayCloseSfx();

  engine::Ref<engine::Button> Menubutton;

 protected:
  void OnStart() override;

 private:
  bool shouldBlockBackButton() const;
  void Close();
  void OnCloseWindow(bool& isAsked);
  bool IsAsking() const;
  void Leave();

  float InSpeed = 0.3f, OutSpeed = 0.3f;  // seconds
  float openY_ = -519;                    // where the panel hangs then, from its anchors
  engine::Ref<engine::Entity> Panel;
  engine::Ref<engine::Image> MenubtnImage;
  engine::Sprite Line, Arrow;  // on the menu's button, while it is closed and open
  engine::Ref<engine::Button> Overlay, HelpButton, Setting, LeaveButton, SkipTutorialButton;
  bool isOpen_ = true;  // at its resting place, out of sight
  float initialPosition_ = 0;
  engine::Ref<PopUp> question_;  // where he was last asked whether he leaves
  bool closesApp_ = false;       // so he was asked

  OPERATIONS(KeyBackConfirmed, OnSkipTutorialClicked, PlayOpenSfx, PlayCloseSfx)
  FIELDS(InSpeed, OutSpeed, openY_, Panel, Menubutton, MenubtnImage, Line, Arrow, Overlay, HelpButton, Setting,
         LeaveButton, SkipTutorialButton)
};
