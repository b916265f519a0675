#include "lobby/SupportMail.h"

#include "config/ConfigurationController.h"
#include "engine/Device.h"
#include "engine/Service.h"
#include "foundation/Constants.h"
#include "player/UserController.h"
#include "sdk/NativeMessages.h"

void SupportMail::Open(const std::string& subject, const std::string& lastLine, const std::string& details) {
  const engine::DeviceInfo& device = engine::The<engine::Device>().Info();
  NativeMessages::OpenGmailWithContact(
      ConfigurationController::Instance().BaseConfiguration().SupportEmailAddress, subject,
      fmt::format("User ID - {} Version - {} Device - {} Install OS - {}{} <br> ---- {} ------", TheUser().Pid,
                  Constants::ClientVersion, device.model, device.osVersion, details, lastLine));
}
