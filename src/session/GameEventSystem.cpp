#include "session/GameEventSystem.h"

void GameEventSystem::TriggerEvent(const Key& key, const Data& data) {
  auto found = observers_.find(key);
  if (found != observers_.end()) found->second.Raise(data);
}
