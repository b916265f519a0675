#include "foundation/QJLogger.h"

#include "engine/Log.h"

namespace QJLogger {

void Log(std::string_view message) { engine::Log::Write(engine::Log::Level::Trace, message); }
void LogException(std::string_view message) { engine::Log::Warn(message); }
void LogException(const std::exception& exception) { LogException(exception.what()); }

}  // namespace QJLogger
