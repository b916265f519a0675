#pragma once
// Which of its two addresses the user API is asked at: the fallback after two connection failures in a row, and from
// the start once it had to serve in several runs.

#include <string>

#include "engine/Service.h"

class UserApiController : public engine::System {
 public:
  static UserApiController& Instance() { return engine::The<UserApiController>(); }
  UserApiController();

  const std::string& getActiveApiUrl();
  // Of each request: whether any reply came, whatever it said.
  void onRequestSuccess();
  void onRequestFailure();

 private:
  const std::string main_, fallback_;
  std::string currentAddress_ = main_;
  int requestFailures_ = 0;                       // in a row
  bool isFallbackConnectedSuccessFully_ = false;  // in this run
};
