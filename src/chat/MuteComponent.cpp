#include "chat/MuteComponent.h"

#include "config/ExperimentController.h"
#include "foundation/Telemetry.h"
#include "session/GameController.h"
#include "social/AbuseController.h"

COMPONENT(MuteComponent)

void MuteComponent::initializeMuteLayer(int index, bool isOffline) {
  constexpr int kAtSeats = 2;
  const GamePlayer* player = TheGame().GetPlayerByIndex(index);
  pid_ = player ? player->Pid : "";
  const bool isShown = !isOffline && player && index != TheGame().MyIndex() &&
                       ExperimentController::Instance().GetVariantForExperiment(
                           ExperimentController::ExperimentNames::DARU_CHAT_MUTE) == kAtSeats;
  MuteUnmuteParentLayer->SetActive(isShown);
  if (isShown) setMuteLayer();
}

void MuteComponent::setMuteLayer() {
  const bool isMuted = AbuseController::Instance().IsMuted(pid_);
  MuteIconLayer->SetActive(!isMuted);
  UnmuteIconLayer->SetActive(isMuted);
}

void MuteComponent::buttonClick() {
  AbuseController& abuse = AbuseController::Instance();
  const bool isMuted = abuse.IsMuted(pid_);
  Telemetry::Count({.counter = "button",
                    .count = 1,
                    .kingdom = isMuted ? "unmute" : "mute",
                    .phylum = "game_screen",
                    .genus = TheGame().InstanceId});
  isMuted ? abuse.UnmutePid(pid_) : abuse.MutePid(pid_);
  setMuteLayer();
}
