#pragma once
// Where QJLogger's lines with a level go.

#include <string_view>

class LogBase {
 public:
  virtual ~LogBase() = default;
  virtual void Debug(std::string_view module, std::string_view message) = 0;
  virtual void Info(std::string_view module, std::string_view message) = 0;
  virtual void Warn(std::string_view module, std::string_view message) = 0;
  virtual void Error(std::string_view module, std::string_view message) = 0;
  virtual void Fatal(std::string_view module, std::string_view message) = 0;
};

// Writes those that QJLogger's level lets through to the app's own log.
class FileLogger : public LogBase {
 public:
  explicit FileLogger(int level);  // becomes that of QJLogger

  void Debug(std::string_view module, std::string_view message) override;
  void Info(std::string_view module, std::string_view message) override;
  void Warn(std::string_view module, std::string_view message) override;
  void Error(std::string_view module, std::string_view message) override;
  void Fatal(std::string_view module, std::string_view message) override;

  static void WriteLog(std::string_view module, std::string_view level, std::string_view message);
};
