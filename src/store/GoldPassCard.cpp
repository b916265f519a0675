#include "store/GoldPassCard.h"

#include "engine/Label.h"
#include "engine/Template.h"
#include "foundation/Telemetry.h"
#include "leagues/NameInGold.h"
#include "pass/SeasonArt.h"
#include "pass/VorlPassController.h"
#include "pass/VorlPassSteps.h"
#include "player/UserController.h"
#include "popups/Taps.h"

COMPONENT(BuyPopupGoldPassLayer)

bool BuyPopupGoldPassLayer::IsOffered() {
  const VorlPassController& pass = VorlPassController::Instance();
  return pass.IsVorlPassOnSale() && pass.IsLevelEligible();
}

void BuyPopupGoldPassLayer::Init() {
  entity().SetActive(IsOffered());
  if (!IsOffered()) return;
  ShowSeasonArt(art_, &VorlPassAssetConfig::StorePurchaseInfo, "pass/Ticket");
  price_->SetText(VorlPassController::Instance().GetPriceForVorlPass());
  SetName();
}

void BuyPopupGoldPassLayer::OnEnable() {
  UserController::Instance().OnPlayerProfileUpdated.Add(this, &BuyPopupGoldPassLayer::SetName);
  VorlPassController::Instance().OnVorlPassSeasonEnded.Add(this, &BuyPopupGoldPassLayer::Init);
  SetName();
}

void BuyPopupGoldPassLayer::OnDisable() {
  if (VorlPassController::HasInstance())
    VorlPassController::Instance().OnVorlPassSeasonEnded.Remove(this, &BuyPopupGoldPassLayer::Init);
  if (UserController::HasInstance())
    UserController::Instance().OnPlayerProfileUpdated.Remove(this, &BuyPopupGoldPassLayer::SetName);
}

void BuyPopupGoldPassLayer::SetName() { name_->Activate(TheUser().Name); }

void BuyPopupGoldPassLayer::purchaseGoldPass() {
  const VorlPassData* season = VorlPassController::Data();
  Telemetry::CountV2({"button", 1, "vorl_pass", "store_card", season ? season->eventId : ""});
  Taps::Click();
  Run(ActionShowVorlPassPurchasePopup::Create("store_card_info"));
}
