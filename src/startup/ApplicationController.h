#pragma once
// Starts the app, and watches it going to the background and coming back: after a short absence the player goes on,
// after a long one the game is loaded anew.

#include <vector>

#include "foundation/AbstractController.h"

class ApplicationController : public AbstractController<ApplicationController> {
 public:
  // The player is back, and nothing was loaded anew.
  static engine::Event<>& OnApplicationResumed();

  // Resets the controllers of the features, so that each begins anew at its next use.
  void OnReload();
  static engine::Event<>& ReloadEvent();  // after them all
  // The resets, in their order. The app tells them, since it alone knows all features.
  using ReloadTable = std::vector<void (*)()>;
  static void SetReloadTable(ReloadTable table);

  bool IsAppInForeground() const { return isAppInForground_; }
  void QuitApplication();  // by way of the quit scene

  // By which the app before this one knew this device; empty unless it differs. Reported once.
  std::string UniqueDeviceIdForStats;

 protected:
  void OnCreate() override;
  void OnFocus(bool hasFocus) override { isAppInForground_ = hasFocus; }
  void OnPause(bool isPaused) override { isAppInForground_ = !isPaused; }

 private:
  bool isAppInForground_ = true;
};
