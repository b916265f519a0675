#include "quest/SkipPopup.h"

#include "actions/ActionController.h"
#include "config/ExperimentController.h"
#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "foundation/Constants.h"
#include "foundation/Feedback.h"
#include "foundation/Numbers.h"
#include "foundation/SoundManager.h"
#include "foundation/Telemetry.h"
#include "localisation/QJLanguageSupport.h"
#include "player/UserController.h"
#include "quest/QuestController.h"
#include "quest/QuestSteps.h"
#include "store/StoreSteps.h"

COMPONENT(SkipPopup)

void SkipPopup::Count(const char* counter, const char* kingdom, const char* family, int count) const {
  Telemetry::Count(
      {counter, count, kingdom, eventId_, fmt::format("{}", mileStoneId_), family, IsDay() ? "" : taskId_});
}

void SkipPopup::InitChildren(SkipPopupType type, const std::string& eventId, int mileId, const std::string& taskId,
                             std::int64_t skipAmount, QuestWalletType walletType) {
  type_ = type;
  eventId_ = eventId;
  mileStoneId_ = mileId;
  taskId_ = taskId;
  const bool asks = type == SkipPopupType::SKIP, isCash = walletType == QuestWalletType::CASH;
  if (!asks) insufficientType_ = walletType;
  title_->UpdateTokenAndRefresh(!asks     ? isCash ? "INSUF_CASH_TOKEN" : "INSUF_COIN_TOKEN"
                                : IsDay() ? "UNLOCK_TOKEN"
                                          : "SKIP_TITLE_TOKEN");
  message_->UpdateTokenAndRefresh(asks      ? IsDay() ? "MILE_UNLOCK_NOW_TOKEN" : "SKIP_MESSAGE_TOKEN"
                                  : IsDay() ? "INSUFFICIENT_UNLOCK_MESSAGE_TOKEN"
                                            : "INSUFFICIENT_MESSAGE_TOKEN");
  picture_->SetSprite(engine::Sprite::Find(!asks     ? isCash ? "store/cash-3" : "store/coins-3"
                                           : IsDay() ? "quest/say-open"
                                                     : "quest/say-skip"));
  WriteAmount(skipAmount, walletType);
  needed_->SetActive(!asks);
  skip_->entity().SetActive(asks);
  buy_->entity().SetActive(!asks);
}

void SkipPopup::WriteAmount(std::int64_t amount, QuestWalletType currency) {
  const engine::Sprite picture = engine::Sprite::Find(currency == QuestWalletType::CASH ? "ui/cash" : "ui/coin");
  for (const auto& one : currencies_) one->SetSprite(picture);
  for (const auto& one : amounts_) one->SetText(Utils::GetLocaleNumber(amount));
}

void SkipPopup::Refresh() {
  if (type_ != SkipPopupType::SKIP || !asked_.empty()) return;
  if (!IsNeeded()) return HidePopup();
  WriteAmount(Price(), Currency());
}

void SkipPopup::OnPopupEnable() {
  if (type_ != SkipPopupType::SKIP)
    return IsDay() ? Count("popup", "buy_popup") : Count("popup", "skip_popup", "balance_insufficient", 2);
  if (IsDay()) return Count("popup", "confirm_early_unlock");
  const char* currency = Currency() == QuestWalletType::COINS ? CURRENCY_TYPE::COINS : CURRENCY_TYPE::CASH;
  const bool isShort = UserController::Instance().IsInsufficientCurrency(currency, static_cast<double>(Price()));
  Count("popup", "skip_popup", isShort ? "balance_insufficient" : "balance_sufficient");
}

void SkipPopup::OnPopupDisable() {
  asked_.clear();
  Utils::HideSpinner(skip_->entity());
}

// ---- Current contents

const EventMilestone* SkipPopup::Day() const {
  const DaruEvent* event = QuestController::Instance().GetEventData();
  return event && event->Id == eventId_ ? event->GetMilestoneData(mileStoneId_) : nullptr;
}

bool SkipPopup::IsNeeded() const {
  const EventMilestone* day = Day();
  if (!day) return false;
  if (IsDay()) return !day->isAvailableToUser_ && day->GetTimeLeftForStart() > 0;
  const EventTask* task = day->GetTask(taskId_);
  return task && !task->HasCompleted();
}

std::int64_t SkipPopup::Price() const {
  const EventMilestone* day = Day();
  const EventTask* task = day && !IsDay() ? day->GetTask(taskId_) : nullptr;
  return task ? task->GetSkipValue() : day ? day->GetSkipValue() : 0;
}

QuestWalletType SkipPopup::Currency() const {
  const EventMilestone* day = Day();
  const EventTask* task = day && !IsDay() ? day->GetTask(taskId_) : nullptr;
  return task ? task->GetSkipWalletType() : QuestWalletType::CASH;
}

// ---- Taps

void SkipPopup::OnSkipClicked() {
  if (!IsNeeded()) return ClosePopup();
  const std::int64_t price = Price();
  const bool isCash = Currency() == QuestWalletType::CASH;
  const char* currency = isCash ? CURRENCY_TYPE::CASH : CURRENCY_TYPE::COINS;
  if (UserController::Instance().IsInsufficientCurrency(currency, static_cast<double>(price))) {
    ClosePopup();
    if (IsDay()) Count("popup", "out_of_currency_popup", "unlock_now");
    if (!isCash || Variant(ExperimentNames::INSUFFICIENT_POPUP) > 1)
      return Run(ActionShowInsufficientFundsPopup::Create(currency, price, !isCash));
    return Run(ActionShowSkipPopup::Create(SkipPopupType::INSUFFICIENT_CASH, eventId_, mileStoneId_, taskId_, price,
                                           QuestWalletType::CASH));
  }
  QuestController& quest = QuestController::Instance();
  asked_ = QuestController::TaskInfo(eventId_, mileStoneId_, IsDay() ? "" : taskId_);
  if (IsDay()) {
    Count("button", "confirm_early_unlock", "milestone_screen");
    quest.OnUnlockMilestone(eventId_, mileStoneId_);
  } else {
    Count("button", "confirm_skip");
    quest.SkipTask(asked_);
  }
  PlaySound(SOUNDS::EVENT_SKIP);
  Utils::ShowSpinner(skip_->entity());
}

void SkipPopup::OnBuyClicked() {
  Telemetry::Count({"button", 1, "skip_buy_redirect", eventId_, mileStoneId_, "", taskId_});
  const bool isCash = insufficientType_ == QuestWalletType::CASH;
  if (isCash) Telemetry::Count({"popup", 1, "store", "gems", "open"});
  Run(ActionShowStore::Create(isCash ? CURRENCY_TYPE::CASH : CURRENCY_TYPE::COINS));
  ClosePopup();
}

void SkipPopup::OnCloseClicked() {
  Count("button", IsDay() ? "early_unlock_close" : "skip_close");
  ClosePopup();
}

bool SkipPopup::IsAnswered() const { return !asked_.empty() && !QuestController::Instance().IsAsked(asked_); }

void SkipPopup::ClosePopup() {
  PlaySound(SOUNDS::CLICK_1);
  HidePopup();
}
