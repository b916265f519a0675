#include "social/FriendsCard.h"

#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Toggle.h"
#include "foundation/ColorButton.h"
#include "foundation/Numbers.h"
#include "foundation/Texts.h"
#include "leagues/NameInGold.h"
#include "leagues/NameInGoldController.h"
#include "lobby/ProfilePicComponent.h"
#include "localisation/QJLanguageSupport.h"
#include "pass/VorlPassController.h"

COMPONENT(FriendsCard)

void FriendsCard::Initialize(const InvitableFriend& who, Use use, bool isMarked) {
  pid_ = who.Pid;
  name_ = Utils::TruncateString(who.Name, 10, "...");
  use_ = use;
  const bool isRemoving = use == Use::Remove;
  picture_->SetProfilePicture(who.Snuid, who.SnAvatarId);
  coins_->SetText(Utils::GetLocaleNumber(who.Coins));
  purse_->SetActive(!isRemoving);
  toggle_->entity().SetActive(isRemoving);
  toggleName_->entity().SetActive(isRemoving);
  toggleName_->SetText(name_);
  OnStatusUpdate(isRemoving ? PlayerStatus::STATUS_OFFLINE : who.OnlineStatus);
  SetMarked(isMarked);
  ShowName(!isRemoving && NameInGoldController::Instance().HasNameInGold(pid_));
  engine::Event<>& seasonEnd = VorlPassController::Instance().OnVorlPassSeasonEnded;
  if (!seasonEnd.Has(this, &FriendsCard::OnSeasonEnd)) seasonEnd.Add(this, &FriendsCard::OnSeasonEnd);
}

void FriendsCard::OnDisable() {
  if (VorlPassController::HasInstance())
    VorlPassController::Instance().OnVorlPassSeasonEnded.Remove(this, &FriendsCard::OnSeasonEnd);
}

void FriendsCard::SetMarked(bool isMarked) {
  const bool isSent = use_ == Use::Invite && isMarked;
  sent_->SetActive(isSent);
  play_->entity().SetActive(use_ != Use::Remove && !isSent);
  play_->SetColor(use_ == Use::Invite ? ButtonColor::Yellow : ButtonColor::Green);
  playText_->SetLocaleKey(use_ == Use::Invite ? "MSG_INVITE_TEXT" : "PLAY_TEXT_TOKEN");
  toggle_->SetIsOnWithoutNotify(isMarked);  // or scrolling would mark friends
}

void FriendsCard::OnStatusUpdate(PlayerStatus status) {
  online_->SetActive(status == PlayerStatus::STAUS_LOBBY);
  playing_->SetActive(status == PlayerStatus::STATUS_GAME);
  rim_->SetTint(status == PlayerStatus::STATUS_OFFLINE ? engine::Color::Bytes(0xB9, 0xAB, 0xE0)
                                                       : engine::Color::Bytes(0x3D, 0xBE, 0x6C));
}

void FriendsCard::ShowName(bool isInGold) {
  plainName_->SetText(name_);
  plainName_->entity().SetActive(!isInGold && use_ != Use::Remove);
  isInGold ? goldName_->Activate(name_) : goldName_->Deactivate();
}
