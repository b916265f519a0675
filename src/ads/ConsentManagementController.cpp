#include "ads/ConsentManagementController.h"

#include "engine/Service.h"
#include "foundation/Debug.h"
#include "foundation/Telemetry.h"

template void AbstractController<ConsentManagementController>::Make();

namespace {

IConsentManagementHandler& Forms() { return engine::The<IConsentManagementHandler>(); }

}  // namespace

void ConsentManagementController::Initialize() {
  if (Debug::isDebugBuild()) Forms().setTestDevices({"8F1D6A40C3B75E2994E07D13B6A8C25F"});
}

ConsentAnswer ConsentManagementController::Taking(ConsentAnswer then) {
  return {this, [this, then = std::move(then)](ConsentGrantStatus status, ConsentStatusCode code, bool mayChange) {
            CurrentConsentGrantStatus = status;
            statusCode_ = code;
            PrivacyOptionRequired = mayChange;
            OnConsentStatusUpdated.Raise(status, code, mayChange);
            then(status, code, mayChange);
          }};
}

void ConsentManagementController::FetchConsent(ConsentAnswer onConsentFetched) {
  Forms().fetchConsentStatus(Taking(std::move(onConsentFetched)));
}

void ConsentManagementController::ShowConsentForm(ConsentAnswer onConsentFormDismissed) {
  Forms().showConsentForm(Taking(std::move(onConsentFormDismissed)));
}

void ConsentManagementController::AskPlayer() {
  Telemetry::CountV2({"popup", 1, "cmp_prompt", "show"});
  ShowConsentForm([](ConsentGrantStatus status, ConsentStatusCode, bool) {
    Telemetry::CountV2({"userinfo", static_cast<int>(status), "cmp_consent"});
  });
}

void ConsentManagementController::ShowPrivacyForm(ConsentAnswer onPrivacyConsentFormDismissed) {
  if (PrivacyOptionRequired) Forms().showPrivacyConsentForm(Taking(std::move(onPrivacyConsentFormDismissed)));
}
