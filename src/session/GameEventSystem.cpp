#include "session/GameEventSystem.h"

template void AbstractController<GameEventSystem>::Make();

void GameEventSystem::TriggerEvent(const Key& key, const Data& data) {
  auto found = observers_.find(key);
  if (found != observers_.end()) found->second.Raise(data);
}
