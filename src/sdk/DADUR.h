#pragma once
// The root of the SDK: one object that lives as long as the app, by whose name the device calls it.

#include <functional>
#include <mutex>

#include "engine/Component.h"

class StatsController;

class DADUR : public engine::Component {
 public:
  static void Init();        // once; throws when the SDK's configuration is broken
  static DADUR& Instance();  // throws before

  // ---- Telemetry
  static StatsController* StatsInstance();  // null until the next one
  static StatsController& InitQJStat(const std::string& duid);

  // ---- Calls for the main thread, from any thread. A frame takes 101 of them at most.
  void EnqueueOnMainThread(std::function<void()> action);

  // ---- About the app
  static double GetAppVersion();
  static std::string GetClientVersion();  // empty when there is none
  static std::string GetSessionId();      // empty before telemetry has begun

 protected:
  void OnFrame() override;

 private:
  std::mutex mutex_;
  std::deque<std::function<void()>> executionQueue_;
};
