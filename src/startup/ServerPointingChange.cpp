#include "startup/ServerPointingChange.h"

#include "config/ConfigurationController.h"
#include "engine/Label.h"
#include "engine/TextInput.h"
#include "engine/Toggle.h"
#include "foundation/DaruCache.h"
#include "foundation/Debug.h"
#include "foundation/Texts.h"
#include "protocol/UserApiController.h"

COMPONENT(ServerPointingChange)

namespace {
constexpr const char* kDevelopmentDomain = ".dev.pawnmere.example";
}

void ServerPointingChange::OnCreate() {
  if (!Debug::isDebugBuild()) return engine::Destroy(entity());
  SetServerURLFromCache();
  useIpToggle->SetIsOnWithoutNotify(DaruCache::DevServerIp());
}

void ServerPointingChange::SetServerURLFromCache() {
  const std::string chosen = DaruCache::DevServerAddress();
  displayURL->SetText(chosen.empty() ? UserApiController::Instance().getActiveApiUrl() : chosen);
}

void ServerPointingChange::OnSaveDevAddress() {
  std::string address = urlInputField->Text();
  if (!useIpToggle->IsOn())
    address = fmt::format("http://{}{}", Utils::LowerCase(std::string(Utils::Trim(address))), kDevelopmentDomain);
  DaruCache::SetDevServerAddress(address);
  displayURL->SetText(address);
  ConfigurationController::Instance().OverrideServer();
}

void ServerPointingChange::UseIPToggle() { DaruCache::SetDevServerIp(useIpToggle->IsOn()); }
