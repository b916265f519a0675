// Answers messages of a desktop window where the game can't do that itself. Here it can, so this takes itself away.

#include "engine/Component.h"
#include "engine/Entity.h"

class WinSubClass : public engine::Component {
 protected:
  void OnCreate() override { engine::Destroy(entity()); }
};
COMPONENT(WinSubClass)
