#include "foundation/FileLogger.h"

#include "engine/Log.h"
#include "foundation/QJLogger.h"

FileLogger::FileLogger(int level) { QJLogger::SetLogLevel(level); }

void FileLogger::Debug(std::string_view module, std::string_view message) {
  if (QJLogger::isDebugEnabled()) WriteLog(module, "DEBUG", message);
}
void FileLogger::Info(std::string_view module, std::string_view message) {
  if (QJLogger::isInfoEnabled()) WriteLog(module, "INFO", message);
}
void FileLogger::Warn(std::string_view module, std::string_view message) {
  if (QJLogger::isWarnEnabled()) WriteLog(module, "WARN", message);
}
void FileLogger::Error(std::string_view module, std::string_view message) {
  if (QJLogger::isErrorEnabled()) WriteLog(module, "ERROR", message);
}
void FileLogger::Fatal(std::string_view module, std::string_view message) {
  if (QJLogger::isFatalEnabled()) WriteLog(module, "FATAL", message);
}

void FileLogger::WriteLog(std::string_view module, std::string_view level, std::string_view message) {
  using To = engine::Log::Level;
  const To to = level == "DEBUG" ? To::Trace : level == "INFO" ? To::Info : To::Warning;
  engine::Log::Write(to, fmt::format("[{}]: [DADUR/{}]: {}", level, module, message));
}
