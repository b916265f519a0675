#include "social/AbuseController.h"

#include "chat/ChatSteps.h"
#include "foundation/Telemetry.h"
#include "session/GameController.h"

template void AbstractController<AbuseController>::Make();

namespace {

bool IsIn(const std::vector<std::string>& list, const std::string& pid) {
  return std::ranges::find(list, pid) != list.end();
}

void TakeOne(std::vector<std::string>& list, const std::string& pid) {
  if (auto found = std::ranges::find(list, pid); found != list.end()) list.erase(found);
}

void Tell(const std::string& pid, bool isMuted) {
  GameController& session = GameController::Instance();
  Telemetry::Count({.counter = "gameplay",
                    .count = 1,
                    .kingdom = isMuted ? "chat_mute" : "chat_mute_off",
                    .phylum = pid,
                    .genus = session.getCurrentGameInstanceId()});
  session.SendBlockUser(pid, isMuted);
  Run(ActionShowBlockedToast::Create(pid, isMuted, false));
}

}  // namespace

bool AbuseController::IsMuted(const std::string& pid) const { return IsIn(mutePidsCache_, pid); }
bool AbuseController::IsBlocked(const std::string& pid) const { return IsIn(blockedPidsCache_, pid); }

void AbuseController::MutePid(const std::string& pid) {
  mutePidsCache_.push_back(pid);
  Tell(pid, true);
}

void AbuseController::UnmutePid(const std::string& pid) {
  TakeOne(mutePidsCache_, pid);
  Tell(pid, false);
}

void AbuseController::UnblockPid(const std::string& pid) { TakeOne(blockedPidsCache_, pid); }
