#pragma once
// The service that knows whether the law wants a player to be asked for ads that fit him, and has the forms for it.

#include <memory>
#include <string>
#include <vector>

#include "engine/Event.h"
#include "engine/World.h"

enum class ConsentGrantStatus { None, Accepted, Declined };
enum class ConsentStatusCode { UNKNOWN, NOT_REQUIRED, REQUIRED, OBTAINED };
// What the player has said, whether he must be asked, and whether he may change it later.
using ConsentAnswer = engine::Callback<ConsentGrantStatus, ConsentStatusCode, bool>;

class IConsentManagementHandler : public engine::System {
 public:
  static std::unique_ptr<IConsentManagementHandler> Desktop();

  virtual void setTestDevices(const std::vector<std::string>& deviceIdentifiers) = 0;  // they are always asked
  virtual void fetchConsentStatus(ConsentAnswer onComplete) = 0;
  // Told once the form is closed
  virtual void showConsentForm(ConsentAnswer onComplete) = 0;
  virtual void showPrivacyConsentForm(ConsentAnswer onComplete) = 0;
};
