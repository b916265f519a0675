#pragma once
// Opens what a link into the app or a tapped notification names.

#include <map>
#include <string>

#include "actions/IAction.h"

namespace ActionHandleDeeplink {

// An unknown action does nothing.
ActionPtr Create(const std::string& action, const std::map<std::string, std::string>& parameters = {});

}  // namespace ActionHandleDeeplink
