#pragma once
// Switches, language and account. What a switch says is told at once to who follows it, and kept.

#include "popups/PopupBase.h"

namespace engine {
class Image;
class Label;
}  // namespace engine
class GenericTextClickAction;
class QJLanguageSupport;

class SettingPopup : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  void OnPopupEnable() override;
  void OnPopupDisable() override;

  void CheckRateUsText();  // who has rated writes to us instead
  void OpenLangaugeSelectMenu();
  void OnFacebookAuth();   // in, or out after a question
  void SendDeleteEmail();  // for who would rather ask the support than delete his account here

 private:
  void Toggle(const std::string& row);
  void DrawSwitches();
  void SetupAuthButton();
  void Login();
  void AskForLogout();
  void ShowRateUsPopup();
  void OpenPrivacyPolicyUrl();
  void SendSupportEmail();
  void ShowDeleteAccountPopup();
  void ShowAdsPolicyConsent();

  engine::Ref<engine::Entity> ScrollLayer;  // a row for each switch, by name
  engine::Ref<engine::Entity> FBConnectButton, AdsConsentPrivacyButton;
  engine::Ref<QJLanguageSupport> UserIDText;
  engine::Ref<GenericTextClickAction> legalLinks_;
  engine::Ref<engine::Label> FbLoginButtonLabelFore, RateusLableFore;
  engine::Ref<engine::Image> rateIcon_;

  OPERATIONS(Toggle, OpenLangaugeSelectMenu, OnFacebookAuth, ShowRateUsPopup, OpenPrivacyPolicyUrl, SendSupportEmail,
             SendDeleteEmail, ShowDeleteAccountPopup, ShowAdsPolicyConsent)
  FIELDS(ScrollLayer, FBConnectButton, AdsConsentPrivacyButton, FbLoginButtonLabelFore, RateusLableFore, UserIDText,
         rateIcon_, legalLinks_)
};
