#pragma once
// Asks for the permission to send notifications, on the devices that want to be asked.

#include "foundation/AbstractController.h"

class PermissionController : public AbstractController<PermissionController> {
 public:
  void AskPermissions();  // then the login goes on, whatever the answer
};
extern template void AbstractController<PermissionController>::Make();
