#include "config/BaseConfiguration.h"

#include "engine/Time.h"
#include "foundation/DaruCache.h"

std::map<PromotionType, std::int64_t> PromotionConfig::Limits() const {
  std::map<PromotionType, std::int64_t> limits;
  for (const PromoDataKeyValue& one : LimitsArr) limits[one.Type] = one.Value;
  return limits;
}

bool BaseConfiguration::IsSocket443Disabled() const { return DisableSocket443 && DaruCache::IsSocketOver443Disabled(); }

bool BaseConfiguration::IsSocket443DisabledValid() const {
  const std::int64_t since = DaruCache::SocketOver443DisabledTime().ToEpoch();
  return IsSocket443Disabled() && engine::Time::LocalNow().ToEpoch() - since < Socket443DisableDuration;
}
