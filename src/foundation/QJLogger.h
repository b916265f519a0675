#pragma once
// The one logger of the app.

#include <exception>
#include <string>
#include <string_view>

namespace QJLogger {

// Breadcrumb for the crash reporter. The text begins with the name of the class or feature.
void Log(std::string_view message);
// Handled exception for the crash reporter.
void LogException(std::string_view message);
void LogException(const std::exception& exception);

}  // namespace QJLogger
