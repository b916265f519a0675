#include "startup/SessionController.h"

#include "startup/ApplicationController.h"
#include "startup/LoginController.h"

template void AbstractController<SessionController>::Make();

bool SessionController::IsLoggedIn() const {
  return activeSession_.Snid != 0 && LoginController::Instance().IsLoggedIn();
}

void SessionController::SetOnlineLoginInProgress(bool value) {
  onlineLoginInProgress_ = value;
  if (!value) offlineLoad_ = false;
}

void SessionController::OnStart() { ApplicationController::ReloadEvent().Add(this, &SessionController::Reset); }
