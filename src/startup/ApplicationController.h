#pragma once
// Starts the app, and watches it going to the background and coming back: after a short absence the player goes on,
// after a long one the game is loaded anew.

#include <vector>

#include "foundation/AbstractController.h"

class ApplicationController : public AbstractController<ApplicationController> {
 public:
  // ---- Since when, in seconds
  std::int64_t TimeSinceAppLoad() const;
  std::int64_t TimeSinceResume() const;  // or since the start
  bool HasApplicationJustOpened() const;

  // ---- Coming back
  bool IsAppInForeground() const { return isAppInForground_; }
  static engine::Event<>& OnApplicationResumed();  // after a short absence

  // ---- Reload
  // Resets the controllers of the features, so that each begins anew at its next use.
  void OnReload();
  static engine::Event<>& ReloadEvent();  // after them all
  // The resets, in their order. The app tells them, since it alone knows all features.
  using ReloadTable = std::vector<void (*)()>;
  static void SetReloadTable(ReloadTable table);

  // ---- Links, and how the app came to this device
  void setAppLaunchURI(const std::string& url);  // a short link, as its service has resolved it
  void UpdateUserCredentials(const std::string& pid);

  void QuitApplication();  // by way of the quit scene

  // By which the app before this one knew this device; empty unless it differs. Reported once.
  std::string UniqueDeviceIdForStats;

 protected:
  void OnCreate() override;
  void OnStart() override { checkAndParseURI(); }
  void OnFocus(bool hasFocus) override;
  void OnPause(bool isPaused) override;

 private:
  void Begin();
  void BeginTelemetry();
  void TriggerQualityStats();
  void appComingToFocus();
  void ListenToLinks();
  void checkAndParseURI();  // the link that the player has come by
  void InitializeAttribution();

  std::int64_t appStartTime_ = 0;                            // s since 1970
  std::int64_t forgroundTime_ = 0, lastBackgroundTime_ = 0;  // ms since 1970; the second is 0 until it was there
  bool isAppInForground_ = true;
};
extern template void AbstractController<ApplicationController>::Make();
