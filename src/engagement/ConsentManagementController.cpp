#include "engagement/ConsentManagementController.h"

#include "engine/Service.h"

namespace {

IConsentManagementHandler& Forms() { return engine::The<IConsentManagementHandler>(); }

}  // namespace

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

void ConsentManagementController::ShowPrivacyForm(ConsentAnswer onPrivacyConsentFormDismissed) {
  if (PrivacyOptionRequired) Forms().showPrivacyConsentForm(Taking(std::move(onPrivacyConsentFormDismissed)));
}
