#pragma once
// Starts the app, and watches it going to the background and coming back.

#include "foundation/AbstractController.h"

class ApplicationController : public AbstractController<ApplicationController> {
 public:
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
