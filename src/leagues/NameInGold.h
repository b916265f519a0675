#pragma once
// The name of somebody who owns the gold pass, with a shine that moves across it. See assets/leagues/NameInGold.xml.

#include "engine/Entity.h"

namespace engine {
class Label;
}

class NameInGold : public engine::Component {
 public:
  void Activate(const std::string& name);  // nothing is shown of an empty one
  void Deactivate() { entity().SetActive(false); }

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Routine Shine();

  engine::Ref<engine::Label> NameText;
  engine::Ref<engine::Entity> ShineRectTransform;

  FIELDS(NameText, ShineRectTransform)
};
