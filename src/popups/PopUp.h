#pragma once
// The message popup: a title, a text, and two buttons, a single one or none. Instances are pooled: take one from
// PopupController::GetGenericPopup, fill it and show it. Most callers run ActionShowGenericPopup instead.

#include <string>

#include "engine/Template.h"
#include "foundation/ColorButton.h"
#include "localisation/TextTable.h"
#include "popups/PopupBase.h"

namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

enum class ContinueBtnColor { DEFAULT, GREEN, BLUE };  // the default keeps the one it has

class PopUp : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  struct Parts {
    bool closeButton = false;
    bool primaryButton = false;   // with the secondary one
    bool continueButton = false;  // the single one
    bool overlayExit = false;     // a tap beside the popup hides it
    bool image = false;
    bool secondaryActionOnClose = false;
    ContinueBtnColor color = ContinueBtnColor::DEFAULT;
  };
  void ButtonEnabler(const Parts& parts);

  // Tokens, or texts as they are. The localised ones are looked up at once; when the popup may have to wait for its
  // turn, only as it shows.
  void SetContent(const std::string& header, const std::string& bodymessage) {
    SetContentWithArgs(header, bodymessage, {});
  }
  void SetContentWithArgs(const std::string& header, const std::string& bodymessage, const TextArguments& args);
  void SetContentLocalised(const std::string& headerID, const std::string& bodyMessageID, bool canQueued = false);
  void SetPicture(const engine::Sprite& picture);  // in place of the pawns, which act out what the title says
  void SetFooterTextLocalized(const std::string& footerText);
  void SetButtonNameLocalised(const std::string& primaryID, const std::string& secondaryID,
                              const std::string& continueID);

  // Buttons
  void SetHideOnButtonClick(bool shouldHide) { shouldCloseOnButtonClick_ = shouldHide; }  // the single one always does
  void SetPrimaryButtonSpinner(bool setActive);
  void SetSecondaryButtonSpinner(bool setActive);
  void SetButtonStates(bool isEnable);
  void ChangePrimarySprite(bool setDefault);                  // else pale
  void ChangeSecondarySprite(bool setDefault, int exp = -1);  // else by the variant of an experiment
  void SetGreyedBluePrimary();
  void SetEmojiForPrimaryButtonText(int exp);  // in the place of %VALUE%

  void SetTrackingData(const std::string& trackingData) { trackingData_ = trackingData; }
  void SetOverlayAlpha(float alpha);
  engine::Ref<engine::Entity> SpawnConfetti();  // for the caller to place and play

  // For one showing; the single button calls the primary ones.
  engine::Event<> OnPrimaryClicked, OnSecondaryClicked;

  void PrimaryButtonFun() { Pressed("primaryBtn", OnPrimaryClicked, true); }
  void SecondaryButtonFun() { Pressed("secondaryBtn", OnSecondaryClicked, true); }
  void ContinueButtonFun() { Pressed("continueBtn", OnPrimaryClicked, false); }
  void CloseButtonFun();  // also on the back key

  void OnPopupEnable() override {}
  void OnPopupDisable() override;

 protected:
  void OnCreate() override;

 private:
  void ShowScene(std::string_view headerID);
  void Pressed(const char* phylum, const engine::Event<>& callbacks, bool mayStay);
  void Count(const char* phylum);

  engine::Ref<engine::Entity> closeButton_, buttonRow_, bodyImage_;
  engine::Ref<ColorButton> primaryButton_, secondaryButton_, continueButton_;
  engine::Ref<engine::Label> titleTxtFore_, bodyTxt_, footerText_;
  engine::Ref<engine::Image> scene_;
  engine::Template confetti_;

  bool isSecondaryActionOnClose_ = false;
  bool shouldCloseOnButtonClick_ = true;
  std::string trackingData_;
  int showings_ = 0;  // that are over

  OPERATIONS(PrimaryButtonFun, SecondaryButtonFun, ContinueButtonFun, CloseButtonFun)
  FIELDS(closeButton_, buttonRow_, bodyImage_, scene_, primaryButton_, secondaryButton_, continueButton_, titleTxtFore_,
         bodyTxt_, footerText_, confetti_)
};
