#include "board/ComponentHolder.h"

#include "board/Board.h"
#include "board/InGameHudComponent.h"
#include "board/PawnManager.h"
#include "board/PowerUpControllerNew.h"
#include "board/Timer.h"
#include "session/PreGameStartLayer2v2.h"

using engine::Entity;
using engine::Ref;

COMPONENT(ComponentHolder)

Ref<Entity> ComponentHolder::GetFtueUI() {
  if (!ftueUI_ && FtueUI) ftueUI_ = FtueUI.Make(WorldCanvas);
  return ftueUI_;
}

Ref<Entity> ComponentHolder::GetCoinsObject() const { return CoinObject ? CoinObject.Make() : nullptr; }
