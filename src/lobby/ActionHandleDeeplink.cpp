#include "lobby/ActionHandleDeeplink.h"

#include "actions/AbstractAction.h"
#include "foundation/QJLogger.h"

ActionPtr ActionHandleDeeplink::Create(const std::string& action, const std::map<std::string, std::string>&) {
  return Queued("ActionHandleDeeplink", [=] { QJLogger::Log("Deep link: the lobby has no " + action); });
}
