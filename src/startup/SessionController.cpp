#include "startup/SessionController.h"

#include "startup/ApplicationController.h"

void SessionController::OnStart() { ApplicationController::ReloadEvent().Add(this, &SessionController::Reset); }
