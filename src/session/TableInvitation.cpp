#include "session/TableInvitation.h"

#include "config/ConfigurationController.h"
#include "engine/Device.h"
#include "engine/Label.h"
#include "engine/Service.h"
#include "engine/Unicode.h"
#include "foundation/Feedback.h"
#include "foundation/SoundManager.h"
#include "foundation/Telemetry.h"
#include "localisation/LanguageManager.h"
#include "player/UserController.h"
#include "popups/PopupController.h"
#include "session/GameController.h"
#include "social/ShareLinkController.h"

COMPONENT(CodeCells)
COMPONENT(TableInvitation)

void CodeCells::Show(const std::string& code) {
  const std::u32string letters = engine::Unicode::CodePoints(code);
  for (std::size_t i = 0; i < letters_.size(); ++i)
    letters_[i]->SetText(i < letters.size() ? engine::Unicode::FromCodePoints({&letters[i], 1}) : "");
  if (!Next) return;
  Next->SetActive(letters.size() < letters_.size());
  if (Next->IsActive()) Next->SetParent(&letters_[letters.size()]->entity(), false);
}

void TableInvitation::SetPrivateKey(const std::string& code) {
  privateKey_ = code;
  inviteShortLink_.clear();
  PrivateKey->Show(code);
  ShareLinkController::Instance().GetSharableReferralLink({this,
                                                           [this, code](const std::string& url, ShareType) {
                                                             if (code == privateKey_) inviteShortLink_ = url;
                                                           }},
                                                          ShareType::Invite, code);
}

std::string TableInvitation::GetInviteString() const {
  const UserModel* user = UserController::GetCurrentUser();
  if (!user) return "";
  const std::string link =
      !inviteShortLink_.empty()
          ? inviteShortLink_
          : fmt::format("{}?prc={}&r={}", ConfigurationController::Instance().BaseConfiguration().InviteDynamicLink,
                        privateKey_, user->promo_code);
  return fmt::format("Hey! Come join my {} in Pawnmere. Tap on {} or enter my Code: {}",
                     isPopup_ && TheGame().IsVideoAudioEnabledGame ? "video chat game room" : "game", link,
                     privateKey_);
}

void TableInvitation::Count(const char* onLayer, const char* onPopup) const {
  if (isPopup_)
    Telemetry::Count(
        {"button", 1, "join_private_popup", onPopup, GameController::Instance().AmIHost() ? "host" : "joinee"});
  else
    Telemetry::Count({"button", 1, "invite_fullscreen", onLayer});
}

void TableInvitation::Share(const std::string& app) const {
  PlaySound(SOUNDS::CLICK_1);
  engine::The<engine::Device>().Share({.text = GetInviteString(), .app = app}, {});
}

void TableInvitation::OnInvaitClicked() {
  Count("friend", "onFacebookPressed");
  PopupController& popups = PopupController::Instance();
  if (const auto friends = popups.GetPopup(POPUPS.FRIENDS_POPUP))
    popups.ShowPopup(friends);
  else
    Share("");
}

void TableInvitation::OnWhatsAppClicked() {
  Count("whatsapp", "onWhatsAppPressed");
  Telemetry::Count({"invite", 1, "whatsapp_invite", "btn_click"});
  Share("com.whatsapp");
}

void TableInvitation::OnShareViaClicked() {
  Count("others", "onOthersPressed");
  Share("");
}

void TableInvitation::OnCopyPress() {
  PlaySound(SOUNDS::CLICK_1);
  engine::The<engine::Device>().SetClipboard(privateKey_);
  Utils::ShowToastMessage(LanguageManager::Instance().GetText("CODE_COPIED_TOKEN"));
}
