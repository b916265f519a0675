#include "sdk/ZenkReplies.h"

#include "sdk/InMemCacheHandler.h"

void PlayerLoadResponse::Deserialize(const engine::Json& reply) {
  configs = reply["configs"];
  const std::string key = "playerData" + pid;
  if (data.IsNull() || (data.IsObject() && data.Size() == 0))
    data = InMemCacheHandler::GetCachedData(key);
  else if (data.IsObject())
    InMemCacheHandler::SetCachedData(key, data);
}
