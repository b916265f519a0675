#include "session/PreGameStartLayer2v2.h"

#include "engine/Animator.h"
#include "engine/Label.h"
#include "foundation/Telemetry.h"
#include "leagues/LeagueController.h"
#include "localisation/QJLanguageSupport.h"
#include "popups/PopupController.h"
#include "profile/Flag.h"
#include "profile/ProfilePicComponent.h"
#include "session/CountToStart.h"
#include "session/GameController.h"
#include "session/PrivateTableLayer.h"
#include "session/TableInvitation.h"

COMPONENT(WaitingLayerProfileComponent)
COMPONENT(WaitingLayerComponent_2v2)
COMPONENT(ShareAndInviteLayer2v2)
COMPONENT(PreGameStartLayer2v2)

// ---- One player

void WaitingLayerProfileComponent::Reset() {
  endSearch_.Stop();
  Player->SetActive(false);
  WaitingAnimator->entity().SetActive(true);
  WaitingAnimator->Play("Player_Search_Animation");
}

void WaitingLayerProfileComponent::SetPlayerInfo(const GamePlayer& player) {
  ShowPlayer(player, true);
  if (!WaitingAnimator->entity().IsActive()) return;
  WaitingAnimator->Play("player_found");
  endSearch_ = Start(EndSearch());
}

void WaitingLayerProfileComponent::ShowLeague(int league) {
  if (league > 0) ProfilePicObj->SetLeagueBadge(league);
}

engine::Routine WaitingLayerProfileComponent::EndSearch() {
  co_await engine::Seconds(0.5);
  WaitingAnimator->entity().SetActive(false);
}

// ---- All four players

void WaitingLayerComponent_2v2::Initialize() {
  for (const auto& card : PlayerProfiles) card->Reset();
  VersusAnimator->entity().SetActive(false);
  UpdateConnectionState("");
  countdown_.Stop();
  countdown_ = Start(CountToStart(HeadingText));
}

void WaitingLayerComponent_2v2::UpdateConnectionState(const std::string& token) {
  HeadingText->UpdateTokenAndRefresh(token.empty() ? "WAITING_FOR_PLAYERS" : token);
}

void WaitingLayerComponent_2v2::AddUserToWaitingScreen(const GamePlayer& player) {
  const int seat = GameController::Instance().getSeatIndex(player.Index);
  if (seat >= 0) PlayerProfiles[static_cast<std::size_t>(seat)]->SetPlayerInfo(player);
}

void WaitingLayerComponent_2v2::RemovePlayer(int index) {
  const int seat = GameController::Instance().getSeatIndex(index);
  if (seat >= 0) PlayerProfiles[static_cast<std::size_t>(seat)]->Reset();
}

void WaitingLayerComponent_2v2::AnimateAndHide(engine::Callback<> onComplete) {
  if (versus_) return;
  countdown_.Stop();
  HeadingText->UpdateTokenAndRefresh("GAME_STARTING_GAME");
  versus_ = Start(ShowVersus(std::move(onComplete)));
}

engine::Routine WaitingLayerComponent_2v2::ShowVersus(engine::Callback<> onComplete) {
  VersusAnimator->entity().SetActive(true);
  co_await engine::Seconds(VersusAnimator->Length());
  onComplete();
}

// ---- Inviting a partner

void ShareAndInviteLayer2v2::Initialize(const std::string& code) {
  Telemetry::Count({"gameplay", 1, "invite_fullscreen"});
  invitation_->SetPrivateKey(code);
  me_->Reset();
  partner_->Reset();
  const GamePlayer* me = TheGame().Me();
  if (!me) return;
  me_->SetPlayerInfo(*me);
  me_->ShowLeague(LeagueController::Instance().MyLeague());
}

// ---- Choosing the layer

const engine::Ref<ShareAndInviteLayerPrivateTable>& PreGameStartLayer2v2::PrivateTable() const {
  return TheGame().IsTeamGame() ? privateTable2v2_ : privateTable_;
}

bool PreGameStartLayer2v2::Show(const engine::Component& layer) {
  if (layer.entity().IsActiveInScene()) return false;
  for (const auto& one : entity().Children()) one->SetActive(one == &layer.entity());
  entity().SetActive(true);
  return true;
}

void PreGameStartLayer2v2::Hide(const engine::Component& layer) {
  if (!layer.entity().IsActiveInScene()) return;
  layer.entity().SetActive(false);
  entity().SetActive(false);
}

void PreGameStartLayer2v2::ShowWaitingLayer() {
  PopupController& popups = PopupController::Instance();
  if (!popups.CheckIfActiveAndHide(POPUPS.FRIENDS_POPUP)) popups.CheckIfActiveAndHide(POPUPS.GET_CONNECTED_POPUP);
  if (!Show(*waiting_)) return;
  waiting_->Initialize();
  for (const auto& player : TheGame().SeatedPlayers()) waiting_->AddUserToWaitingScreen(*player);
}

void PreGameStartLayer2v2::HideWaitingLayer() {
  if (!TheGame().IsActive()) return Hide(*waiting_);
  if (waiting_->entity().IsActiveInScene()) waiting_->AnimateAndHide({this, [this] { Hide(*waiting_); }});
}

void PreGameStartLayer2v2::ShowShareAndInviteLayer() {
  if (Show(*partner_)) partner_->Initialize(TheGame().PrivateKey);
}

void PreGameStartLayer2v2::ShowPrivateTable() {
  if (Show(*PrivateTable())) PrivateTable()->Initialize(TheGame().PrivateKey);
  PrivateTable()->ShowPlayers();
}

void PreGameStartLayer2v2::HidePrivateTable() {
  Hide(*privateTable_);
  Hide(*privateTable2v2_);
}
