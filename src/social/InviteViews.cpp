#include "social/InviteViews.h"

#include "foundation/Clock.h"
#include "foundation/DaruCache.h"
#include "foundation/Telemetry.h"
#include "inventory/ItemPicture.h"
#include "localisation/QJLanguageSupport.h"
#include "player/UserController.h"
#include "popups/Taps.h"
#include "session/GameController.h"
#include "social/PromoController.h"
#include "social/ReferralRecords.h"
#include "social/Sharing.h"

COMPONENT(GameEndInviteButtonController)
COMPONENT(ToggleVisibilityOfFacebookButton)

void GameEndInviteButtonController::OnPopupEnable() {
  DaruCache::SetlastSeenInviteButtonOnGameScene(Utils::MillisecondsNow());
  SetDiceImageAndText();
}

void GameEndInviteButtonController::SetDiceImageAndText() {
  const UserReferralData& reward = PromoController::Instance().ReferralData();
  const InventoryCardType type = reward.GetRewardType();
  dice_->Show(type, reward.GetRewardAssetId());
  if (type == InventoryCardType::DICE) description_->SetLocaleKey("GET_DICE_FREE");
  if (type == InventoryCardType::FRAME) description_->SetLocaleKey("GET_FRAME_FREE");
}

void GameEndInviteButtonController::OnClickInviteButton() {
  Taps::Click();
  Telemetry::Count({"button", 1, "friend_invite_share", "bot_with_collectible", "result_screen_popup", "",
                    GameController::Instance().getCurrentGameInstanceId()});
  PromoController::Instance().IsInvitingAfterGame = true;
  ShareInvitation();
}

void ToggleVisibilityOfFacebookButton::Show(bool isShown) {
  entity().SetActive(isShown);
  const bool isConnected = TheUser().Snid == 1;
  facebookLayer->SetActive(isConnected);
  nonFacebookLayer->SetActive(!isConnected);
}

void ToggleVisibilityOfFacebookButton::OnClickInviteFriendsButton() { OpenInvitation(); }
