#include "leagues/NameInGold.h"

#include "engine/Label.h"
#include "engine/Template.h"
#include "engine/Tween.h"

COMPONENT(NameInGold)

void NameInGold::Activate(const std::string& name) {
  NameText->SetText(name);
  entity().SetActive(!name.empty());
}

void NameInGold::OnEnable() { Start(Shine()); }
void NameInGold::OnDisable() { engine::Tweens::Kill(ShineRectTransform); }

// Once the layout knows how wide the name is.
engine::Routine NameInGold::Shine() {
  constexpr float kAcross = 3;  // s
  co_await engine::EndOfFrame();
  const float half = entity().Size().x / 2 + ShineRectTransform->Size().x;
  ShineRectTransform->SetAnchored({-half, ShineRectTransform->Anchored().y});
  engine::MoveAnchoredX(ShineRectTransform, half, kAcross).Ease(engine::Ease::Linear).Loop();
}
