#pragma once
// A network alone does not tell whether the internet can be reached, so this reads a web page every ten seconds. A
// scene may hold one; it stays, and later ones go.

#include "engine/Component.h"
#include "engine/Template.h"

class CheckInternetConnectivity : public engine::Component {
 public:
  static bool IsDeviceConnectedToInternet();           // as far as the device knows
  static bool IsFirstCheckFinished() { return true; }  // nobody has to wait for the page
  static bool InternetConnected() { return instance_ && instance_->internetConnected_; }
  static bool FirstCheckCompleted() { return instance_ && instance_->firstCheckCompleted_; }

  // Goes on until the device has no network.
  engine::Routine CheckWebConnectivity(float delayInSeconds);

 protected:
  void OnCreate() override;

 private:
  inline static engine::Ref<CheckInternetConnectivity> instance_;

  bool internetConnected_ = false, firstCheckCompleted_ = false;  // the last page came, any has been tried
  std::string weburl_ = "https://example.com/";

  FIELDS(weburl_)
};
