#pragma once
// The message popup: a title, a text, and up to two buttons or a single one. Instances are pooled: take one from
// PopupController::GetGenericPopup, fill it and show it. Most callers run ActionShowGenericPopup instead.

#include <string>

#include "engine/Template.h"
#include "foundation/ColorButton.h"
#include "lobby/PopupBase.h"
#include "localisation/TextTable.h"

namespace engine {
class Label;
}

enum class ContinueBtnColor { DEFAULT, GREEN, BLUE };

class PopUp : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  // What is there. Each of these operations shows the new state at once.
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
  // Tokens, or texts as they are.
  void SetContent(const std::string& header, const std::string& bodymessage);
  void SetContentWithArgs(const std::string& header, const std::string& bodymessage, const TextArguments& args);
  // Looks tokens up now; with `canQueued` the labels do it when they show, in the language of that moment.
  void SetContentLocalised(const std::string& headerID, const std::string& bodyMessageID, bool canQueued = false);
  void SetFooterTextLocalized(const std::string& footerText);
  void SetButtonNameLocalised(const std::string& primaryID, const std::string& secondaryID,
                              const std::string& continueID);

  void SetTrackingData(const std::string& trackingData) { trackingData_ = trackingData; }
  void SetHideOnButtonClick(bool shouldHide) { shouldCloseOnButtonClick_ = shouldHide; }  // not of the single button
  void SetPrimaryButtonSpinner(bool setActive);
  void SetSecondaryButtonSpinner(bool setActive);
  void SetButtonStates(bool isEnable);
  void SetOverlayAlpha(float alpha);
  // Green, or grey
  void ChangePrimarySprite(bool setDefault);
  // Grey; else by the variant of an experiment: 2 green, above it blue
  void ChangeSecondarySprite(bool setDefault, int exp = -1);
  void SetGreyedBluePrimary();
  // Variant 2 and those above it have a picture each in the place of %VALUE%.
  void SetEmojiForPrimaryButtonText(int exp);
  engine::Ref<engine::Entity> SpawnConfetti();  // for the caller to place and play

  // For one showing; the single button calls the primary ones.
  engine::Event<> OnPrimaryClicked, OnSecondaryClicked;

  void PrimaryButtonFun();
  void SecondaryButtonFun();
  void ContinueButtonFun();
  void CloseButtonFun();  // also on the back key

  void OnPopupEnable() override {}
  void OnPopupDisable() override;

 protected:
  void OnCreate() override;

 private:
  void ButtonActive();
  void Pressed(const char* phylum, const engine::Event<>& callbacks, bool hides);

  engine::Ref<engine::Entity> closeButton_, bodyImage_, footerText_, popupBg_;
  engine::Ref<ColorButton> primaryButton_, secondaryButton_, continueButton_, continueGreenButton_, continueBlueButton_;
  engine::Ref<engine::Label> titleTxtFore_, titleTxtBack_, bodyTxt_;
  engine::Template confetti_;

  Parts parts_;
  std::string headTitle_, bodyMessage_, titleMsgString_, bodyMsgString_, footerTxt_;
  bool canQueued_ = false;
  TextArguments argMap_;
  std::string primaryButtonString_, secondaryButtonString_, continueButtonString_;
  std::string trackingData_;
  bool shouldCloseOnButtonClick_ = true;

  OPERATIONS(PrimaryButtonFun, SecondaryButtonFun, ContinueButtonFun, CloseButtonFun)
  FIELDS(closeButton_, primaryButton_, secondaryButton_, continueButton_, continueGreenButton_, continueBlueButton_,
         titleTxtFore_, titleTxtBack_, bodyTxt_, bodyImage_, footerText_, popupBg_, confetti_)
};
