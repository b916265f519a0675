#pragma once
#include <string>

#include "engine/Component.h"

// Reads a web page again and again, to learn whether the internet can really be reached. The first one stays over all
// scenes, and later ones go.
//
//   check->Start(check->CheckWebConnectivity());
class CheckInternetConnectivity : public engine::Component {
 public:
  static bool IsDeviceConnectedToInternet();                     // there is a network, wherever it leads
  static bool IsFirstCheckFinished() { return true; }            // nobody has to wait for it
  bool InternetConnected() const { return internetConnected_; }  // as the last probe found
  bool FirstCheckCompleted() const { return firstCheckCompleted_; }

  engine::Routine CheckWebConnectivity(int delayinSeconds = 0);

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  inline static CheckInternetConnectivity* instance_ = nullptr;

  std::string weburl_ = "https://example.com/";
  bool internetConnected_ = false, firstCheckCompleted_ = false;

  FIELDS(weburl_)
};
