#include "chests/ChestPopup.h"

#include "actions/ActionController.h"
#include "chests/ChestAdsController.h"
#include "chests/ChestController.h"
#include "chests/ChestPicture.h"
#include "chests/ChestSteps.h"
#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Tween.h"
#include "engine/Unicode.h"
#include "foundation/Constants.h"
#include "foundation/Feedback.h"
#include "foundation/SoundManager.h"
#include "foundation/Telemetry.h"
#include "lobby/ActionShowGenericPopup.h"
#include "lobby/PopupSteps.h"
#include "localisation/QJLanguageSupport.h"
#include "protocol/NetworkController.h"
#include "startup/UserController.h"
#include "store/StoreSteps.h"

COMPONENT(ChestPopup)

ActionPtr ActionShowChestPopup::Create(const std::string& slotIndex, float height) {
  return OpenPopup<ChestPopup>("ActionShowChestPopup", POPUPS.CHEST_POPUP,
                               [=](ChestPopup& popup) { popup.InitializePopup(slotIndex, height); });
}

namespace {

ChestController& Chests() { return ChestController::Instance(); }

void Write(engine::Label& label, const std::string& token, const std::string& number = "") {
  QJLanguageSupport::Of(label).UpdateTokenAndRefresh(token, {{"NUM", number}});
}

}  // namespace

void ChestPopup::OnCreate() {
  PopupBase::OnCreate();
  Chests().OnSlotsChanged.Add(this, &ChestPopup::Refresh);
  ChestAdsController::Instance().OnAdsWatched.Add(this, &ChestPopup::OnAdsWatched);
  ChestAdsController::Instance().OnAdsChange.Add(this, &ChestPopup::Refresh);
}

// ---- Filling

void ChestPopup::InitializePopup(const std::string& slotIndex, float popupOffset) {
  slotIndex_ = slotIndex;
  const Chest* chest = TheUser().GetChestSlotAt(slotIndex);
  if (chest) chest_ = *chest;
  if (popupOffset != 0) {
    engine::Entity& content = *Popup()->Content;
    content.SetPosition({content.Position().x, popupOffset});
  }
  Telemetry::Count({"popup", 1, "chest_popup", "open", chest_.chestType, chest_.chestId});
  ShowContents();
  ShowFoot();
}

void ChestPopup::InitializePopup(const Chest& chest) {
  slotIndex_.clear();
  chest_ = chest;
  ShowContents();
  ShowFoot();
}

void ChestPopup::Refresh() {
  if (!Popup()->isActive || !IsMine()) return;
  const Chest* chest = TheUser().GetChestSlotAt(slotIndex_);
  Utils::HideSpinner(buttons_);
  if (!chest) return void(PopupController::Instance().HidePopup(Popup()));
  chest_ = *chest;
  if (!chest_.ContainsInfo()) Chests().GetChestInfo(chest_);
  ShowFoot();
}

void ChestPopup::ShowContents() {
  if (!chest_.ContainsInfo()) Chests().GetChestInfo(chest_);
  const ChestLook* look = ChestLook::Find(chest_.chestType);
  picture_->entity().SetActive(look);
  if (look) picture_->SetSprite(look->Picture());
  Write(*header_, fmt::format("CHEST_{}_TEXT_TOKEN", engine::Unicode::Upper(chest_.chestType)));

  const std::array ranges = {chest_.fragmentRange, chest_.cashRange, chest_.coinRange};
  for (std::size_t i = 0; i < ranges.size(); ++i) {
    const auto [low, high] = ranges[i];
    ranges_[i]->entity().Parent()->SetActive(low > 0);
    ranges_[i]->SetText(low == high ? fmt::format("{}", low) : fmt::format("{}-{}", low, high));
  }
  const FragmentGuarantee least = chest_.fragmentGuarantee.value_or(FragmentGuarantee());
  const std::array counts = {least.common, least.rare, least.epic};
  for (std::size_t i = 0; i < counts.size(); ++i) {
    guarantees_[i]->entity().Parent()->SetActive(counts[i] > 0);
    guarantees_[i]->SetText(fmt::format("x{}", counts[i]));
  }
  guaranteed_->SetActive(least.common + least.rare + least.epic > 0);
  for (std::size_t i = 0; i < pointers_.size(); ++i) pointers_[i]->SetActive(slotIndex_ == ChestController::SLOTS[i]);
}

void ChestPopup::ShowFoot() {
  const ChestStatus status = chest_.GetChestStatus();
  const bool isUnlocking = status == ChestStatus::UNLOCKING, isLocked = status == ChestStatus::LOCKED;
  const bool isAnother = isLocked && Chests().getChestCountOfType(ChestStatus::UNLOCKING) > 0;
  const ChestAdsReduction* ads = Chests().GetChestAdsInfo(chest_.chestType);
  const bool hasAds = isUnlocking && ads && Chests().IsUserEligibleForAds();
  buttons_->SetActive(IsMine());
  timeLayer_->SetActive(IsMine() && isUnlocking);
  adsLayer_->SetActive(IsMine() && hasAds);
  anotherLayer_->SetActive(IsMine() && isAnother);
  start_->SetActive(isLocked && !isAnother);
  watch_->SetActive(hasAds);
  tooltipLayer_->SetActive(false);
  startTime_->SetText(Utils::FormatTwoTime(chest_.timeToUnlock / 1000));
  ShowTime(chest_.GetTimeLeftToUnlockInMs());
  if (!hasAds) return;
  Write(*adsToday_, "CHEST_AD_LIMIT_TOKEN",
        fmt::format("{}/{}", TheUser().chestAdsWatchedToday, Chests().ChestAdsWatchLimit));
  reduction_->SetText("-" + Utils::FormatTwoTime(ads->timerReductionPerAd / 1000));
  const bool canWatch = Chests().HasNotCrossedChestAdsLimit() && ChestAdsController::Instance().IsAdsAvailable();
  watch_->Get<engine::Button>()->SetInteractable(canWatch);
  if (!canWatch || ChestController::IsTaught(ChestController::CHEST_ADS_FTUE)) return;
  ChestController::SetTaught(ChestController::CHEST_ADS_FTUE);
  ShowTooltipText("WATCH_AD_TOOLTIP_TOKEN");
}

void ChestPopup::ShowTime(std::int64_t milliseconds) {
  Chest then = chest_;
  if (milliseconds >= 0) then.opensAt = Utils::MillisecondsFromNow(milliseconds);
  timeLeft_->SetText(Utils::FormatTwoTime(std::max<std::int64_t>(0, milliseconds / 1000)));
  price_->SetText(fmt::format("{}", then.GetCashToUnlock()));
}

void ChestPopup::OnPopupEnable() {
  Every("tick", 1, 1, [this] {
    if (chest_.GetChestStatus() == ChestStatus::UNLOCKING) return ShowTime(chest_.GetTimeLeftToUnlockInMs());
    if (chest_.GetChestStatus() == ChestStatus::OPEN && IsMine()) PopupController::Instance().HidePopup(Popup());
  });
}

void ChestPopup::OnPopupDisable() {
  Cancel("tick");
  Utils::HideSpinner(buttons_);
  engine::Tweens::KillOwner(this);
}

// ---- Ways to open it

void ChestPopup::OnClickStartUnlockButton() {
  Telemetry::Count({"button", 1, "chest_popup", "unlock", chest_.chestType, chest_.chestId});
  SoundManager::Instance().PlaySound(SOUNDS::CLICK_1, SOUNDPOOL::COMMON);
  Utils::ShowSpinner(buttons_);
  Chests().UnlockChest(slotIndex_);
}

void ChestPopup::OnClickOpenNowButton() {
  Telemetry::Count({"button", 1, "chest_popup", "open now", chest_.chestType, chest_.chestId});
  SoundManager::Instance().PlaySound(SOUNDS::CLICK_1, SOUNDPOOL::COMMON);
  if (NetworkController::Instance().IsUserOffline()) {
    Run(ActionShowGenericPopup::Create("OFFLINE_TOKEN", "OFFLINE_MSG_TOKEN"));
    return void(PopupController::Instance().HidePopup(Popup()));
  }
  const int price = chest_.GetCashToUnlock();
  if (TheUser().Cash < price) {
    Telemetry::Count({"popup", 1, "insufficent_cash_chest_open ", "open", chest_.chestType, chest_.chestId});
    return Run(ActionShowInsufficientFundsPopup::Create(CURRENCY_TYPE::CASH, price));
  }
  Telemetry::Count({"button", 1, "chest_opennow_confirmation", "yes", chest_.chestType, chest_.chestId});
  Utils::ShowSpinner(buttons_);
  Chests().OpenChest(slotIndex_, price);
}

void ChestPopup::OnClickReduceTimeButton() {
  Telemetry::Count({"button", 1, "chest_popup", "git stay", chest_.chestId, chest_.chestType});
  SoundManager::Instance().PlaySound(SOUNDS::CLICK_1, SOUNDPOOL::COMMON);
  if (!Chests().HasNotReachedMargin(chest_)) return ShowTooltipText("CHEST_AD_LAST_HOUR_TOKEN");
  ChestAdsController::Instance().TriggerAd(slotIndex_);
}

void ChestPopup::OnAdsWatched(const std::string& slotIndex) {
  if (!Popup()->isActive || slotIndex != slotIndex_) return;
  const std::int64_t before = chest_.GetTimeLeftToUnlockInMs();
  Refresh();
  ShowTimeReductionAnimation(before);
}

void ChestPopup::ShowTimeReductionAnimation(std::int64_t before) {
  Cancel("tick");
  auto show = [this](double now) { ShowTime(static_cast<std::int64_t>(now)); };
  engine::Value(this, static_cast<double>(before), static_cast<double>(chest_.GetTimeLeftToUnlockInMs()), 3, show)
      .Owner(this)
      .OnComplete(this, &ChestPopup::OnPopupEnable);
}

void ChestPopup::ShowTooltipText(const char* token) {
  Write(*tooltip_, token);
  tooltipLayer_->SetActive(true);
  engine::DelayedCall(2, this, [this] { tooltipLayer_->SetActive(false); });
}

void ChestPopup::ShowChestHelpPopup() {
  Telemetry::Count({"button", 1, "chest_popup", "info", chest_.chestType, chest_.chestId});
  SoundManager::Instance().PlaySound(SOUNDS::CLICK_1, SOUNDPOOL::COMMON);
  Run(ActionShowPopup::Create(POPUPS.CHEST_RULES_POPUP));
}
