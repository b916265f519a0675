#include "newgame/OnlineStartPopUpV2.h"

#include "config/ExperimentController.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Template.h"
#include "engine/Toggle.h"
#include "engine/Tween.h"
#include "foundation/SoundManager.h"
#include "foundation/Telemetry.h"
#include "localisation/QJLanguageSupport.h"
#include "newgame/StartPopupSteps.h"
#include "session/GameController.h"

COMPONENT(OnlineStartPopUpV2)

void OnlineStartPopUpV2::Initialize(const Wish& wish) {
  Take(wish);
  betIndex_ = 0;
  ChooseSize(GameType::NONE);
  Write(*players, "MAX_PLAYERS_GAME", {{"PLAYERS", "2-4"}});
  OfferVideoChat();
  ChooseDefaultBet();
  Run(ActionThemedLobbyHudSet::Create(true, PopupRequiresHud::NEW_PRIVATE_TABLE));
}

void OnlineStartPopUpV2::OnPopupDisable() {
  StartPopup::OnPopupDisable();
  Run(ActionThemedLobbyHudSet::Create(false, PopupRequiresHud::NEW_PRIVATE_TABLE));
}

void OnlineStartPopUpV2::ChooseSize(GameType size) {
  gameType_ = GameType::TYPE_PRIVATE;
  privateGameType_ = size;
  _1v1Tick->SetActive(size == GameType::NONE);
  _2v2Tick->SetActive(size == GameType::TYPE_2v2);
}

void OnlineStartPopUpV2::OfferVideoChat() {
  const int awareness = Variant(ExperimentNames::PARCHISI_VIDEO_CHAT_AWARENESS);
  const bool isOffered = Variant(ExperimentNames::PARCHISI_AUDIO_VIDEO_CHAT) > 0;
  videoAudioChatLayer->SetActive(isOffered);
  Toggle_AudioVideo->SetInteractable(isOffered);
  Toggle_AudioVideo->SetIsOnWithoutNotify(isOffered && awareness == 2);
  engine::Tweens::Kill(iconVideoChat);
  iconVideoChat->Get<engine::CanvasGroup>()->SetAlpha(1);
  if (isOffered && awareness > 1) engine::Fade(iconVideoChat, 0.2f, 1).BackAndForth();
}

void OnlineStartPopUpV2::infoClassicButton() {
  CountRules("classic");
  Click(SOUNDS::CLICK_1);
  ShowRules(RuleType::PARCHEESI, false);
}

void OnlineStartPopUpV2::ClassicInfo2v2Button() {
  CountRules("2v2");
  ShowRules(RuleType::PARCHEESI, true);
}

void OnlineStartPopUpV2::Join(std::int64_t bet, bool isVideoEnabled) {
  Telemetry::Count({"button", Variant(ExperimentController::ExperimentNames::DARU_DOTNET_CONNECT), "create_table",
                    std::to_string(bet), "", "", ModeName()});
  const GameType size = privateGameType_ == GameType::NONE ? gameType_ : privateGameType_;
  GameController::Instance().CreatePrivateRoom(ruleType_, size, bet, pawnColor_, pid_, isVideoEnabled);
}
