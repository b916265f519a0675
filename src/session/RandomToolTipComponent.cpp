#include "session/RandomToolTipComponent.h"

#include "config/ConfigurationController.h"
#include "localisation/QJLanguageSupport.h"

COMPONENT(RandomToolTipComponent)

engine::Routine RandomToolTipComponent::UpdateTipText() {
  constexpr double kForReading = 5;  // s
  while (message_) {
    message_->UpdateTokenAndRefresh(ConfigurationController::Instance().WaitingLayerTipConfig().GetRandomTip());
    co_await engine::Seconds(kForReading);
  }
}
