#include "foundation/Lifecycle.h"

#include "engine/Entity.h"
#include "engine/Scenes.h"
#include "engine/Template.h"

COMPONENT(DontDestroy)
COMPONENT(DestroyOnUnload)

void DontDestroy::OnCreate() { entity().Persist(); }

void DestroyOnUnload::OnStart() {
  engine::Scenes::OnLoaded().Add(this, [this](const engine::Scene& scene) { SceneLoaded(scene); });
}

void DestroyOnUnload::SceneLoaded(const engine::Scene& scene) {
  if (scene.index != 1) return;
  engine::Scenes::OnLoaded().RemoveOwner(this);
  engine::Destroy(entity());
}
