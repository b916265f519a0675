#include "config/SmallConfigurations.h"

#include "engine/World.h"

namespace {

std::string AnyOf(const std::vector<Tips>& tips) {
  return tips.empty() ? "" : tips[engine::Random::Range(0, static_cast<int>(tips.size()))].Title;
}

}  // namespace

const AvatarData* AvatarConfiguration::GetAvatarById(std::string_view id) const {
  for (const ::AvatarData& one : AvatarData)
    if (one.avatarId == id) return &one;
  return nullptr;
}

const GiftData* GiftConfiguration::GetGift(std::string_view id) const {
  for (auto one = Gifts.rbegin(); one != Gifts.rend(); ++one)
    if (one->GiftId == id) return &*one;
  return nullptr;
}

std::string WaitingLayerTipConfig::GetRandomTip() const {
  return engine::Random::Value() < weight ? GetRandomNormalTip() : GetRandomProTip();
}
std::string WaitingLayerTipConfig::GetRandomNormalTip() const { return AnyOf(normalTips); }
std::string WaitingLayerTipConfig::GetRandomProTip() const { return AnyOf(proTips); }

ConfigObj StoreConfiguration::GetPaymentConfig() const {
  ConfigObj products{.source = "store"};
  for (const PackConfig& pack : PacksConfig) {
    ConfigItem item{.subscriptionName = pack.pkg_id,
                    .price = pack.price,
                    .gameData = {.description_text = pack.description_text, .image = pack.image}};
    const PackGrantItem& grants = pack.grantItems;
    for (const GrantItem& one :
         {GrantItem{"gems", grants.gems}, {"chips", grants.chips}, {"collectable", grants.collectable}})
      if (one.val != 0) item.grantItems.push_back(one);
    products.packs.insert_or_assign(pack.pkg_id, std::move(item));
  }
  return products;
}
