#pragma once
// The least that downloaded content takes: a bundle from an address, and a thing out of it. See
// assets/scenes/DlcTest.xml.

#include <memory>
#include <string>

#include "engine/Component.h"

namespace engine {
class Bundle;
}

class Dlc : public engine::Component {
 public:
  void SpawnDice();  // in the middle of the scene, as the space key does

 protected:
  void OnStart() override;
  void OnDestroy() override;

 private:
  engine::Routine GetBundle();

  std::shared_ptr<engine::Bundle> bundle;  // none until it has come
  std::string Url;                         // at the content servers

  FIELDS(Url)
};
