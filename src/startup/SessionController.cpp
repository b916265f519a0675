#include "startup/SessionController.h"

#include "startup/ApplicationController.h"

template void AbstractController<SessionController>::Make();

void SessionController::OnStart() { ApplicationController::ReloadEvent().Add(this, &SessionController::Reset); }
