#pragma once
// A message whose whole content comes as one record: words, one or two buttons, and what they do.

#include <string>

#include "actions/IAction.h"
#include "popups/PopupBase.h"

class ColorButton;
namespace engine {
class Json;
class Label;
}  // namespace engine

// Under the names of the fields. Texts are tokens, colours the words of ColorButton.
struct PopupCommonData {
  std::string Title, Message;
  int ButtonCount = 0;  // 2 for both, else the primary one alone
  std::string PrimaryButtonColor, SecondaryButtonColor;
  std::string PrimaryText, SecondaryText;
  std::string PrimaryAction, SecondaryAction;  // "Reselect" or "Openurl"; another one only closes, none does nothing
  bool ShouldHideOnAction = false;             // holds for the close button, too
  std::string Url;
  bool CloseButtonVisible = false;
  std::string PopupName, PrimaryButtonStat, SecondaryButtonStat;  // in telemetry

  FIELDS(Title, Message, ButtonCount, PrimaryButtonColor, SecondaryButtonColor, PrimaryText, SecondaryText,
         PrimaryAction, SecondaryAction, ShouldHideOnAction, Url, CloseButtonVisible, PopupName, PrimaryButtonStat,
         SecondaryButtonStat)
};

class CommonPopup : public PopupBase, public IPopupEnable {
 public:
  void ParseData(const engine::Json& data);  // before it is shown
  void OnPopupEnable() override;

  void PrimaryButtonClicked() { Press(PopupData.PrimaryAction, PopupData.PrimaryButtonStat); }
  void SecondaryButtonClicked() { Press(PopupData.SecondaryAction, PopupData.SecondaryButtonStat); }
  void HideAction();

 protected:
  void OnStart() override;

 private:
  void Press(const std::string& action, const std::string& stat);

  PopupCommonData PopupData;
  engine::Ref<engine::Label> TitleTxt, MessageTxt;
  engine::Ref<ColorButton> PrimaryButton, SecondaryButton;

  OPERATIONS(PrimaryButtonClicked, SecondaryButtonClicked, HideAction)
  FIELDS(TitleTxt, MessageTxt, PrimaryButton, SecondaryButton)
};

namespace ActionShowCommonPopup {
ActionPtr Create(std::string record);  // JSON
}
