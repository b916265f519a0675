#include "pass/VorlPassLobbyButton.h"

#include "engine/Label.h"
#include "engine/Slider.h"
#include "engine/Template.h"
#include "foundation/Clock.h"
#include "foundation/Telemetry.h"
#include "lobby/LobbyTap.h"
#include "pass/VorlPassController.h"

COMPONENT(VorlPassLobbyButton)

void VorlPassLobbyButton::Refresh() {
  const VorlPassController& pass = VorlPassController::Instance();
  const bool isRunning = pass.IsVorlPassRunning() && pass.Data()->endTime > Utils::MillisecondsNow();
  entity().SetActive(isRunning || pass.IsVorlPassInPromo());
  ActiveState->SetActive(isRunning && pass.IsLevelEligible());
  DisabledState->SetActive(!ActiveState->IsActive());
}

void VorlPassLobbyButton::SetMilestoneProgress(int progress, int target, int nextMilestone) {
  progress = std::min(progress, target);
  ProgressBar->SetValue(target > 0 ? static_cast<float>(progress) / static_cast<float>(target) : 1);
  CurrentProgressText->SetText(fmt::format("{} / {}", progress, target));
  NextMilestoneText->SetText(fmt::format("{}", nextMilestone));
}

void VorlPassLobbyButton::onEventButtonClicked() {
  if (const VorlPassData* data = VorlPassController::Data())
    Telemetry::CountV2({"button", 1, "vorl_pass", "lobby", data->eventId, fmt::format("{}", data->CurrentMilestone)});
  if (LobbyTap::IsOffline()) return;
  LobbyTap::Click();
  LobbyTap::Open(POPUPS.VORL_PASS_POPUP);
}
