#pragma once
// Two services that take reports of crashes and of errors that were handled.

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/World.h"

namespace engine {

class CrashReporter : public System {
 public:
  static std::unique_ptr<CrashReporter> Desktop();

  virtual bool IsCollecting() const = 0;
  virtual void SetCollecting(bool on) = 0;

  virtual void Breadcrumb(const std::string& text) = 0;
  virtual void Record(const std::string& error) = 0;  // an exception that was handled
  virtual void SetUserId(const std::string& id) = 0;
  virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
};

// Its keys and addresses are settings of its own.
class SecondCrashReporter : public System {
 public:
  using Section = std::map<std::string, std::string>;
  struct Configuration {
    std::string appVersion, releaseStage;
    // Adds to a report that is going out; false keeps it back.
    std::function<bool(std::map<std::string, Section>& metadata)> onSend;
  };
  static std::unique_ptr<SecondCrashReporter> Desktop();

  virtual void Start(Configuration configuration) = 0;
  virtual void SetUserId(const std::string& id) = 0;
};

}  // namespace engine
