#include "minigames/DailyBonusPopup.h"

#include "actions/ActionController.h"
#include "ads/AdsController.h"
#include "config/ExperimentController.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Path.h"
#include "engine/Tween.h"
#include "foundation/Clock.h"
#include "foundation/Feedback.h"
#include "foundation/Numbers.h"
#include "foundation/Telemetry.h"
#include "lobby/LobbyAds.h"
#include "lobby/LobbyComponent.h"
#include "lobby/LobbyComponentHolder.h"
#include "lobby/LobbySteps.h"
#include "localisation/QJLanguageSupport.h"
#include "minigames/DailyBonusController.h"
#include "player/UserController.h"
#include "popups/PopUp.h"
#include "popups/PopupSteps.h"
#include "popups/Taps.h"
#include "sdk/QJUserEngagmentMgr.h"
#include "store/FlySteps.h"

COMPONENT(DailyBonusProgressiveCard)
COMPONENT(DailybonusPopup)
COMPONENT(DailyBonusHelpPopup)

namespace {

constexpr const char* kPlacement = AdsController::RewardedPlacements::DAILY_BONUS;

DailyBonusController& Bonus() { return DailyBonusController::Instance(); }
void WriteNumber(engine::Label& label, const char* token, std::int64_t number, const std::string& sign = "") {
  Write(label, token, {{"NUM", sign + Utils::GetLocaleNumber(number)}});
}

}  // namespace

// ---- One of seven days

void DailyBonusProgressiveCard::Initialize(const ProgressiveDBDay& reward, int day, int currentDay, bool hasBonus) {
  const bool isToday = hasBonus && day == currentDay;
  WriteNumber(*Header, "DAY_TEXT_TOKEN", day);
  const std::int64_t times = isToday && reward.Doubleup ? 2 : 1;
  const std::int64_t amounts[] = {reward.Coins, reward.Cash, reward.Xp};
  for (std::size_t i = 0; i < std::min(RewardObjs.size(), std::size(amounts)); ++i) {
    RewardObjs[i]->SetActive(amounts[i] > 0);
    RewardObjs[i]->Find("Amount")->Get<engine::Label>()->SetText(Utils::GetLocaleNumber(amounts[i] * times));
  }
  GlowAnim->SetActive(isToday);
  Tick->SetActive(day < currentDay || (day == currentDay && !hasBonus));
}

void DailyBonusProgressiveCard::SetDone() {
  GlowAnim->SetActive(false);
  Tick->SetActive(true);
}

// ---- Coming and going

void DailybonusPopup::OnPopupEnable() {
  Hear(Bonus().OnTold, this, &DailybonusPopup::Begin);
  AdsController& ads = AdsController::Instance();
  ads.RegisterOnAdRewardCallback(kPlacement, this, &DailybonusPopup::OnFilmPaid);
  ads.RegisterOnAdClosedCallback(kPlacement, this, &DailybonusPopup::OnFilmClosed);
  hasBonus_ = false;
  Begin();
}

void DailybonusPopup::OnPopupDisable() {
  CancelAll();
  FreeFilmButtons();
  AdsController& ads = AdsController::Instance();
  ads.UnRegisterOnAdRewardCallback(kPlacement, this, &DailybonusPopup::OnFilmPaid);
  ads.UnRegisterOnAdClosedCallback(kPlacement, this, &DailybonusPopup::OnFilmClosed);
  if (!std::exchange(hasBonus_, false)) return;
  Bonus().Collect();  // whatever he hasn't
  Run(ActionUpdateLobbyHud::Create(-1));
  if (!DaysCards.empty() && isCollected_) Bonus().ShowAdsMilestonePopup();
}

void DailybonusPopup::Begin() {
  if (!Popup()->isActive || hasBonus_) return;
  hasBonus_ = Bonus().IseligibleForBonus();
  isCollected_ = isFilmPaid_ = false;
  ShowDays();
  Bonus().BeginShowing();
  ChooseButtons();
  ActiveLayer->SetActive(hasBonus_);
  InactiveLayer->SetActive(!hasBonus_);
  ExtraLayer->SetActive(false);
  DailyBonusBtn->entity().SetActive(true);
  CollectBtn->SetInteractable(true);
  FreeFilmButtons();
  hasBonus_ ? Popup()->HideCloseButton() : Popup()->ShowCloseButton();
  Cancel("time");
  if (hasBonus_)
    Run(AtOnce("UpdateDailyBonusNotification",
               [](LobbyComponentHolder& lobby) { lobby.GetLobbyComponent()->Ads->UpdateDailyBonusNotification(); }));
  else
    Every("time", 0, 1, [this] { Tick(); });
}

// The fixed bonus has two sets of them.
void DailybonusPopup::ChooseButtons() {
  if (!DailyBonus2BtnLayer) return;
  const int variant = ExperimentController::Instance().GetVariantForExperiment(
      ExperimentController::ExperimentNames::DARU_DAILY_BONUS_ADS_GRANT);
  const bool isSecond = variant == 2 || variant == 4;
  DailyBonusBtnLayer->SetActive(!isSecond);
  DailyBonus2BtnLayer->SetActive(isSecond);
  const auto& shown = isSecond ? DailyBonus2BtnLayer : DailyBonusBtnLayer;
  DailyBonusBtn = shown->Find("Double")->Get<engine::Button>();
  CollectBtn = shown->Find("Collect")->Get<engine::Button>();
}

void DailybonusPopup::ShowDays() {
  if (RewardText) WriteNumber(*RewardText, "GOT_COINS", Bonus().Reward().coins);
  const ProgressiveDailyBonusMeta& days = Bonus().Days();
  for (int day = 1; const auto& card : DaysCards) {
    const auto reward = days.RewardData.find(day);
    card->Initialize(reward == days.RewardData.end() ? ProgressiveDBDay() : reward->second, day, days.CurrentDay,
                     hasBonus_);
    ++day;
  }
  HopToDay();
}

void DailybonusPopup::HopToDay() {
  constexpr float kHop = 0.35f, kHeight = 60;  // s
  const int day = Bonus().Days().CurrentDay;
  if (day < 1 || day > std::ssize(leaves_)) return;
  const auto place = [this](int day) { return leaves_[day - 1]->LocalPosition(); };
  const engine::Vec3 to = place(day), from = hasBonus_ && day > 1 ? place(day - 1) : to, up(0, kHeight);
  pawn_->SetLocalPosition(from);
  if (from != to) engine::MoveLocalAlong(pawn_, engine::Path::Bezier(from, from + up, to + up, to), kHop).Delay(kHop);
}

void DailybonusPopup::Tick() {
  const std::int64_t left = Bonus().TimeToBonus();
  TimerText->SetText(Utils::FormatTwoTime(std::max<std::int64_t>(0, left), true));
  if (left >= 0) return;
  Cancel("time");
  UserController::Instance().ClaimBonus();
}

bool DailybonusPopup::OnBack() { return hasBonus_ && !isCollected_ && !DaysCards.empty(); }

void DailybonusPopup::OnClosePressed() {
  Taps::Click();
  Popup()->HidePopup();
}

void DailybonusPopup::OnHelpPressed() {
  Telemetry::Count({"button", 1, "DailyBonusPopUp", "info"});
  Taps::Click();
  Run(ActionShowPopup::Create(POPUPS.DAILY_BONUS_INFO_POPUP));
}

// ---- Collecting

void DailybonusPopup::OnCollectPressed() {
  if (isCollected_) return;
  Telemetry::Count({"button", 1, DaysCards.empty() ? "dailybonus" : "DailyBonusPopUp", "collect"});
  Taps::Click();
  Collect(!DaysCards.empty() && !isFilmPaid_);
}

void DailybonusPopup::TellEngagement() const {
  const ProgressiveDailyBonusMeta& days = Bonus().Days();
  const auto next = days.RewardData.find(days.CurrentDay + 1);
  QJUserEngagmentMgr::Properties properties;
  const auto tell = [&](const char* type, std::int64_t amount) {
    properties = {{"next_day_reward_type", std::string(type)}, {"next_day_reward_value", amount}};
  };
  if (next == days.RewardData.end())
    tell("", 0);
  else if (const ProgressiveDBDay& reward = next->second; reward.Cash > 0)
    tell("cash", reward.Cash);
  else if (reward.Coins > 0)
    tell("coins", reward.Coins);
  else if (reward.Xp > 0)
    tell("xp", reward.Xp);
  CleverTapUtils::sendCleverTapEvent("daily_login_bonus", properties);
}

// The counters begin to roll as the first icon arrives.
void DailybonusPopup::Collect(bool offersFilm) {
  constexpr double kArrival = 1.5, kEnd = 3.5;  // s
  isCollected_ = true;
  if (!DaysCards.empty()) TellEngagement();
  CollectBtn->SetInteractable(false);
  DailyBonusBtn->SetInteractable(false);
  ExtraDoubleUpButton->SetInteractable(false);
  const std::int64_t coins = TheUser().Coins, cash = TheUser().Cash;
  const Balance granted = Bonus().Collect();
  Run(ActionUpdateLobbyHudCashCoin::Create(coins, cash, 0));
  const int day = Bonus().Days().CurrentDay;
  const bool hasCard = day >= 1 && day <= std::ssize(DaysCards);
  Run(ActionFlyRewardToHud::Create((hasCard ? DaysCards[day - 1]->entity() : CollectBtn->entity()).Position(),
                                   granted));
  After("roll", kArrival, [] { Run(ActionUpdateLobbyHud::Create(2)); });
  After("end", kEnd, [=, this] {
    const Balance reward = Bonus().Reward();
    if (!offersFilm || (reward.coins == 0 && reward.cash == 0)) return Popup()->HidePopup();
    if (hasCard) DaysCards[day - 1]->SetDone();
    for (const auto& [label, token] : {std::pair{moreText_, "BONUS_MORE"}, {extraText_, "GET_TXT_TOKEN"}})
      reward.coins ? WriteNumber(*label, token, reward.coins, "<sprite=0> ")
                   : WriteNumber(*label, token, reward.cash, "<sprite=1> ");
    ActiveLayer->SetActive(false);
    ExtraLayer->SetActive(true);
    ExtraDoubleUpButton->SetInteractable(true);
  });
}

// ---- The film

void DailybonusPopup::OnDoubleUpPressed() {
  constexpr double kLook = 0.2, kPatience = 5;  // s
  Telemetry::Count({"button", 1, DaysCards.empty() ? "dailybonus" : "DailyBonusPopUp", "doubleup"});
  Taps::Click();
  const auto& button = isCollected_ ? ExtraDoubleUpButton : DailyBonusBtn;
  button->SetInteractable(false);
  CollectBtn->SetInteractable(false);
  Utils::ShowSpinner(&button->entity());
  Every("film", 0, kLook, [this] { ShowFilm(); });
  After("noFilm", kPatience, [this] {
    FreeFilmButtons();
    Run(ActionShowGenericPopup::Create("VIDEO_OVER", "VIDEO_OVER_TEXT", {.trackingData = "daily_bonus"}));
  });
}

void DailybonusPopup::ShowFilm() {
  AdsController& ads = AdsController::Instance();
  if (!ads.IsVideoAvailable(kPlacement)) return;
  FreeFilmButtons();
  ads.ShowRewardedVideo(kPlacement);
}

void DailybonusPopup::FreeFilmButtons() {
  Cancel("film");
  Cancel("noFilm");
  for (const auto& button : {DailyBonusBtn, ExtraDoubleUpButton}) {
    Utils::HideSpinner(&button->entity());
    button->SetInteractable(true);
  }
  CollectBtn->SetInteractable(true);
}

// A film that closes may not have been booked; only this one pays.
void DailybonusPopup::OnFilmPaid(bool error) {
  if (error || !hasBonus_ || std::exchange(isFilmPaid_, true)) return;
  Bonus().OnFilmPaid();
}

void DailybonusPopup::OnFilmClosed(bool error) {
  if (error || !isFilmPaid_ || !Popup()->isActive) return;
  if (!DaysCards.empty()) return Collect(false);
  DailyBonusBtn->entity().SetActive(false);
  WriteNumber(*RewardText, "DOUBLE_UP_REWARD", 2 * Bonus().Reward().coins);
}

// ---- What it is about

void DailyBonusHelpPopup::OnPopupEnable() {
  const bool isSecond = ExperimentController::Instance().GetVariantForExperiment(
                            ExperimentController::ExperimentNames::DARU_PROGRESSIVE_DAILY_BONUS) == 2;
  Write(*FirstLine, isSecond ? "PB_LOGIN_TOKEN" : "PB_LOGIN_TOKEN_01");
  Write(*LastLine, isSecond ? "PB_PROGRESS_TOKEN" : "PB_PROGRESS_TOKEN_01");
}
