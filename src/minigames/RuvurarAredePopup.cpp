#include "minigames/RuvurarAredePopup.h"

#include "actions/ActionController.h"
#include "config/ExperimentController.h"
#include "engine/Label.h"
#include "foundation/Clock.h"
#include "foundation/Feedback.h"
#include "foundation/Telemetry.h"
#include "lobby/LobbyComponent.h"
#include "lobby/LobbyComponentHolder.h"
#include "lobby/LobbyFeatures.h"
#include "lobby/LobbyMusic.h"
#include "localisation/QJLanguageSupport.h"
#include "minigames/RuvurarAredeDataController.h"
#include "minigames/RuvurarAredeNetworkController.h"
#include "notices/NotificationHelper.h"
#include "player/UserController.h"
#include "popups/PopupSteps.h"
#include "popups/Taps.h"
#include "store/StorePurchase.h"

COMPONENT(RuvurarAredePopupComponent)
COMPONENT(RuvurarAredeInfoPopup)

namespace {

const char* Kind() { return ScratchCards().Run().isAPaidUser ? "paid" : "free"; }
void CountButton(const char* phylum, const char* classs) {
  Telemetry::Count({"button", ScratchCards().Run().currentLevel, "scratch_mania", phylum, classs});
}

ActionPtr CheckLobbyRedDot() {
  return AtOnce("ActionCheckRuvurarAredeLobbyRedDot", [](LobbyComponentHolder& lobby) {
    if (const auto component = lobby.GetLobbyComponent()) component->Features->CheckAndSetRuvurarAredeLobbyButton();
  });
}

}  // namespace

// ---- Opening and closing

void RuvurarAredePopupComponent::OnPopupEnable() {
  RuvurarAredeNetworkController& network = RuvurarAredeNetworkController::Instance();
  Hear(network.OnCardOpened, &*game_, &RuvurarAredeGameLayerComponent::OnCardOpened);
  Hear(network.OnBombRemoved, &*game_, &RuvurarAredeGameLayerComponent::OnBombRemoved);
  Hear(network.OnRunEnded, &*game_, &RuvurarAredeGameLayerComponent::OnRunEnded);
  Hear(network.OnRunEnded, this, &RuvurarAredePopupComponent::OnRunEnded);
  Hear(NetworkController::Instance().OnNetworkTypeChange, &*game_, &RuvurarAredeGameLayerComponent::ShowButtons);
  Hear(ScratchCards().OnRunBought, this, &RuvurarAredePopupComponent::OnRunBought);
  Hear(StorePurchase::Instance().PaymentSucsessfull, this, &RuvurarAredePopupComponent::OnPaymentCompletedStatus);
  SoundManager::Instance().StopMusic();
  SoundManager::Instance().PlaySound(music_, SOUNDPOOL::MUSIC, true);
  ChooseState();
  const bool isLocked = state_ == ScratchManaState::LevelLocked, isGame = state_ == ScratchManaState::UnlockedLayer;
  Telemetry::Count({"mini_games", ScratchCards().Run().currentLevel, "scratch_mania", "start",
                    isLocked ? "level_locked" : Kind(),
                    isLocked ? ""
                    : isGame ? "game_screen"
                             : "splash_screen"});
}

void RuvurarAredePopupComponent::OnPopupDisable() {
  CancelAll();
  game_->End();
  Utils::HideSpinner(purchase_);
  Run(CheckLobbyRedDot());
  ReturnToLobbyMusic();
}

bool RuvurarAredePopupComponent::OnBack() { return state_ == ScratchManaState::UnlockedLayer && game_->OnBack(); }

void RuvurarAredePopupComponent::OnBackPressed() {
  CountButton("close", Kind());
  Taps::Click();
  Run(ActionHidePopup::Create(POPUPS.SCRATCH_MANIA_POPUP));
}

void RuvurarAredePopupComponent::OnClickInfoButton() {
  CountButton("info", ScratchCards().Run().isAPaidUser ? "True" : "False");
  Taps::Click();
  Run(ActionShowPopup::Create(POPUPS.SCRATCH_MANIA_INFO_POPUP));
}

void RuvurarAredePopupComponent::ChooseState() {
  EnableScratchManaState(TheUser().Level() < ScratchCards().Run().minLevelRequiredToUnlock
                             ? ScratchManaState::LevelLocked
                         : ScratchCards().HasBegun() ? ScratchManaState::UnlockedLayer
                                                     : ScratchManaState::ReadyToUnlock);
}

void RuvurarAredePopupComponent::EnableScratchManaState(ScratchManaState state) {
  CancelAll();
  state_ = state;
  const bool isGame = state == ScratchManaState::UnlockedLayer;
  for (const Part& part : gameLayer_) part->SetActive(isGame);
  for (const Part& part : splashLayer_) part->SetActive(!isGame);
  if (isGame) return game_->Begin();
  game_->End();
  CheckAndEnableRequiredLayer();
}

void RuvurarAredePopupComponent::OnRunEnded(bool hasEnded) {
  if (hasEnded && Popup()->isActive) ChooseState();
}

// ---- Before a run

void RuvurarAredePopupComponent::CheckAndEnableRequiredLayer() {
  const bool isLocked = state_ == ScratchManaState::LevelLocked, canPlay = ScratchCards().CanPlayRuvurarAredeNow();
  const bool hasLevels = !isLocked && ScratchCards().CheckIfAnyMoreJackpotLevelsAvailable();
  const bool isFirst = hasLevels && canPlay && ScratchCards().Run().currentLevel <= 1;
  const int next = ScratchCards().GetNextJackpotLevel();
  locked_->SetActive(isLocked);
  levels_->SetActive(hasLevels && !isFirst);
  intro_->SetActive(isFirst);
  clock_->SetActive(!isLocked && !canPlay);
  purchase_->SetActive(!isLocked && !canPlay);
  play_->SetActive(!isLocked && canPlay);
  currentLevel_->SetActive(Variant(ExperimentController::ExperimentNames::PARCHISI_SCRATCH_MANIA_LEVEL_RESET) != 2);
  current_->UpdateLevel(ScratchCards().Run().currentLevel);
  jackpot_->UpdateLevel(next);
  following_->UpdateLevel(ScratchCards().GetNextJackpotLevel(next));
  const StorePurchase& store = StorePurchase::Instance();
  Write(*price_, "HAT_PLAY_FOR",
        {{"NUM", store.OwnPriceText(RuvurarAredeDataController::IAP_PACK, {200, 1.99}, kSpacedSigns)}});
  Write(*lockedText_, "UNLOCK_TEXT_TOKEN", {{"NUM", ScratchCards().Run().minLevelRequiredToUnlock}});
  if (isLocked) return;

  NotificationHelper::DeleteRuvurarAredeUnlockLN();
  if (canPlay) return;
  NotificationHelper::QueueRuvurarAredeUnlockNotification(ScratchCards().TimeLeftForFreePlay(),
                                                          "SCRATCH_MANIA_LN_DESCRIPTION");
  Every("timer", 0, 1, [this] { UpdateTimer(); });
}

void RuvurarAredePopupComponent::UpdateTimer() {
  const std::int64_t left = ScratchCards().TimeLeftForFreePlay();
  timer_->SetText(Utils::TimeLeft(left, true));
  if (left > 0) return;
  Cancel("timer");
  CheckAndEnableRequiredLayer();
}

void RuvurarAredePopupComponent::OnClickPlayNow() {
  CountButton("start", Kind());
  Taps::Click();
  if (!Taps::IsOffline()) EnableScratchManaState(ScratchManaState::UnlockedLayer);
}

void RuvurarAredePopupComponent::OnClickPurchase() {
  Taps::Click();
  if (Taps::IsOffline()) return;
  Telemetry::Count({"button", 1, "store", "", RuvurarAredeDataController::IAP_PACK});
  Utils::ShowSpinner(purchase_);
  StorePurchase::Instance().Buy(RuvurarAredeDataController::IAP_PACK);
}

void RuvurarAredePopupComponent::OnRunBought() {
  if (Popup()->isActive && state_ == ScratchManaState::ReadyToUnlock) OnClickPlayNow();
}

void RuvurarAredePopupComponent::OnPaymentCompletedStatus(bool, const std::string&, const std::string& product) {
  if (product == RuvurarAredeDataController::IAP_PACK) Utils::HideSpinner(purchase_);
}

void RuvurarAredeInfoPopup::OnPopupEnable() {
  Write(*text_, "SCRATCH_MANIA_ACESS_DESCRIPTION", {{"num", ScratchCards().Run().ruvurarAredeTimeBuffer}});
}
