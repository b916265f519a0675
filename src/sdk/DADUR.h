#pragma once
// The root of the SDK: one object that lives as long as the app, by whose name the device calls it.

#include <functional>
#include <mutex>

#include "engine/Component.h"

class StatsController;

// What a game can tell the SDK about its player.
class IQJSDKBridge {
 public:
  virtual ~IQJSDKBridge() = default;
  virtual int GetGamesPlayed() = 0;
  virtual int GetGamesWon() = 0;
};

class DADUR : public engine::Component {
 public:
  static void Init(IQJSDKBridge* bridge = nullptr);  // once; throws when the SDK's configuration is broken
  static DADUR& Instance();                          // throws before

  // From any thread, in order. Unlike engine::Post it leaves some for later frames when there are many.
  void EnqueueOnMainThread(std::function<void()> action);

  // ---- Telemetry
  static StatsController* StatsInstance();  // null until the next one
  static StatsController& InitQJStat(const std::string& duid);
  static void HandleAppkillAndBackgroundEvents();  // saves what was counted; the app may end soon

  // ---- About the app
  static double GetAppVersion();
  static std::string GetClientVersion();  // the same as it is written, or empty
  static std::string GetSessionId();      // empty before telemetry has begun

 protected:
  void OnFrame() override;
  void OnQuit() override;

 private:
  IQJSDKBridge* gameBridge_ = nullptr;  // Pawnmere has none
  std::mutex mutex_;
  std::deque<std::function<void()>> executionQueue_;
};
