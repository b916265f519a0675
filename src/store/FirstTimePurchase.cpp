#include "store/FirstTimePurchase.h"

#include "engine/Canvas.h"
#include "engine/Label.h"
#include "engine/Tween.h"
#include "foundation/Numbers.h"
#include "localisation/QJLanguageSupport.h"

COMPONENT(FirstTimePurchase)

namespace {

constexpr float kShown = 1, kBetweenCards = 0.3f, kFade = 0.15f;  // s
constexpr float kRise = 7;

}  // namespace

void FirstTimePurchase::SetText(std::int64_t amount) {
  Write(*extra->Get<engine::Label>(), "VALUE_EXTRA",
        {{"num", Utils::GetLocaleNumber(amount, {.compressToK = amount > 99'999})}});
}

void FirstTimePurchase::StartAnimation(int order, int totalCards) {
  engine::Tweens::KillOwner(this);
  const float stay = kBetweenCards * static_cast<float>(totalCards - 1) + kShown + kBetweenCards;
  engine::Sequence turns{engine::AnyRef(this)};
  for (const engine::Ref<engine::Entity>& label : {first, extra}) {
    label->Get<engine::CanvasGroup>()->SetAlpha(0);
    label->SetAnchored({});
    turns.Append(engine::Fade(label, 1, kFade)).Join(engine::MoveAnchoredY(label, kRise, kFade));
    turns.AppendInterval(stay);
    turns.Append(engine::Fade(label, 0, kFade)).Join(engine::MoveAnchoredY(label, 2 * kRise, kFade));
  }
  turns.Loop().Delay(kBetweenCards * static_cast<float>(order)).Unscaled().Owner(this);
}

void FirstTimePurchase::BounceOption() {
  constexpr float pulse = 0.35f, push = 0.1f;
  engine::Tweens::KillOwner(this);
  engine::Sequence turns{engine::AnyRef(this)};
  for (const engine::Ref<engine::Entity>& label : {first, extra}) {
    label->Get<engine::CanvasGroup>()->SetAlpha(0);
    label->SetAnchored({});
    turns.Append(engine::Fade(label, 1, pulse)).Join(engine::PunchScale(label, {push, push, push}, pulse));
    turns.AppendInterval(kShown);
    turns.Append(engine::Fade(label, 0, pulse));
  }
  turns.Loop().Unscaled().Owner(this);
}
