#include "store/CoinFlySteps.h"

#include "actions/AbstractAction.h"
#include "board/ComponentHolder.h"
#include "engine/Path.h"
#include "engine/Tween.h"
#include "engine/World.h"
#include "foundation/Constants.h"
#include "foundation/SoundManager.h"
#include "lobby/LobbyComponentHolder.h"
#include "lobby/LobbyHudComponent.h"
#include "popups/PopupPool.h"

using engine::Entity;
using engine::Ref;
using engine::Vec3;

namespace {

constexpr Vec3 kBends[] = {{0, 100, 0}, {100, 0, 0}, {0, -100, 0}, {-100, 0, 0}};

void Fly(const Ref<Entity>& coin, const engine::Path& path, int number) {
  engine::MoveLocalAlong(coin, path, 1)
      .Ease(engine::Ease::OutBack)
      .Delay(0.1f * static_cast<float>(number))
      .OnStart([number] {
        if (number % 3 == 0) PlayInGame(SOUNDS::PIGGY_BANK_COIN_DROP);
      })
      .OnComplete([coin] { engine::Destroy(coin); })
      .OnKill([coin] { engine::Destroy(coin); });
}

}  // namespace

ActionPtr ActionCoinFlyAnimation::Create(Vec3 fromPosition, Vec3 toPosition, const Ref<Entity>& parentObject,
                                         FLY_ANIMATION_TYPE type) {
  return AtOnce("ActionCoinFlyAnimation", [=](ComponentHolder& game) {
    constexpr int kCoins = 20;
    const Vec3 from = parentObject->ToLocal(fromPosition), to = parentObject->ToLocal(toPosition);
    const Vec3 bend = kBends[static_cast<int>(type)];
    const engine::Path path = engine::Path::Bezier(from, from + bend, to + bend, to);
    for (int i = 0; i < kCoins; ++i) {
      const Ref<Entity> coin = game.GetCoinsObject();
      coin->SetParent(parentObject, false);
      coin->SetLocalPosition(from);
      Fly(coin, path, i);
    }
  });
}

ActionPtr ActionPiggyBankCoinFlyAnimation::Create(Vec3 position, const std::string& type) {
  return AtOnce("ActionPiggyBankCoinFlyAnimation", [=](LobbyComponentHolder& lobby) {
    constexpr int kWaves = 10, kIcons = 10;
    const LobbyHudComponent& hud = *lobby.GetLobbyHudComponent();
    const Ref<Entity>& layer = PopupPool::Instance()->HUDLayer;
    const bool isCoins = type == CURRENCY_TYPE::COINS;
    const Vec3 to = isCoins ? hud.GetCoinsPosition() : hud.GetCashPosition();
    const auto offset = [] { return static_cast<float>(engine::Random::Range(-250, 250)); };
    for (int i = 0; i < kWaves * kIcons; ++i) {
      const int wave = i / kIcons;
      const Ref<Entity> icon = isCoins ? lobby.GetCoinsObject(layer) : lobby.GetCashObject(layer);
      icon->SetLocalScale(1.3f);
      icon->SetPosition(position + Vec3(offset(), offset()));
      engine::Move(icon, to, 1)
          .Ease(engine::Ease::InBack)
          .Delay(0.1f * static_cast<float>(wave))
          .OnStart([wave] {
            if (wave % 3 == 0) SoundManager::Instance().PlaySound(SOUNDS::COINADD, SOUNDPOOL::GAME);
          })
          .OnComplete([icon] { engine::Destroy(icon); })
          .OnKill([icon] { engine::Destroy(icon); });
    }
  });
}
