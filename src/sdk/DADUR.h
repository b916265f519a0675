#pragma once
// The root of the SDK: one object that lives as long as the app, by whose name the device calls it.

#include "engine/Component.h"

class StatsController;

class DADUR : public engine::Component {
 public:
  static void Init();        // once; throws when the SDK's configuration is broken
  static DADUR& Instance();  // throws before

  // ---- Telemetry
  static StatsController* StatsInstance();  // null until the next one
  static StatsController& InitQJStat(const std::string& duid);

  // ---- About the app
  static double GetAppVersion();
  static std::string GetSessionId();  // empty before telemetry has begun
};
