#include "chat/ChatController.h"

#include "chat/ChatSteps.h"

void ChatController::SetChatEnabled(bool) { Run(ActionToggleChatButton::Create()); }
