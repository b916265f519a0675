#pragma once
// A player's name. With the gold pass it is written in gold, with a shine that moves across it, until the season ends;
// else it stands in the plain label that the template names: <NameInGold PlainText="../Name"/>.

#include "engine/Entity.h"

namespace engine {
class Label;
}

class NameInGold : public engine::Component {
 public:
  void Show(const std::string& name, bool isInGold);
  void Activate(const std::string& name);  // in gold; nothing is shown of an empty one

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Routine Shine();
  void OnSeasonEnd();

  engine::Ref<engine::Label> NameText, plainText_;
  engine::Ref<engine::Entity> ShineRectTransform;
  int longest = 0;  // letters in gold, where there is little room; 0 for all

  FIELDS(NameText, plainText_, ShineRectTransform, longest)
};
