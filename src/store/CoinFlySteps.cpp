#include "store/CoinFlySteps.h"

#include "actions/AbstractAction.h"
#include "board/ComponentHolder.h"
#include "engine/Path.h"
#include "engine/Tween.h"
#include "foundation/SoundManager.h"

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
