#pragma once
// The player of this device.

#include "foundation/AbstractController.h"

class UserController : public AbstractController<UserController> {
 public:
  // The server's record of the player has come; stays so.
  bool UserFetchComplete() const { return isUserFetchComplete_; }
  void SetUserFetchComplete() { isUserFetchComplete_ = true; }

 private:
  bool isUserFetchComplete_ = false;
};
