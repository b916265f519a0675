#include "config/BaseConfiguration.h"

#include "foundation/DaruCache.h"

std::map<PromotionType, std::int64_t> PromotionConfig::Limits() const {
  std::map<PromotionType, std::int64_t> limits;
  for (const PromoDataKeyValue& one : LimitsArr) limits[one.Type] = one.Value;
  return limits;
}

bool BaseConfiguration::IsSocket443Disabled() const { return DisableSocket443 && DaruCache::IsSocketOver443Disabled(); }

engine::DateTime BaseConfiguration::GetSocketDisabledTime() const { return DaruCache::SocketOver443DisabledTime(); }

bool BaseConfiguration::IsSocket443DisabledValid() const {
  const std::int64_t passed = engine::Time::LocalNow().ToEpoch() - GetSocketDisabledTime().ToEpoch();
  return IsSocket443Disabled() && passed < Socket443DisableDuration;
}
