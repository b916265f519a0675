#include "engine/WebSocketSession.h"

template class engine::detail::WebSocketSession<engine::detail::SecureLayer>;
