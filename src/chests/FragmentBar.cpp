#include "chests/FragmentBar.h"

#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Tween.h"

COMPONENT(FragmentBar)

namespace {

constexpr engine::Color kCollecting = engine::Color::Bytes(74, 140, 255), kFull = engine::Color::Bytes(61, 190, 108),
                        kExtra = engine::Color::Bytes(255, 140, 66);
constexpr float kPause = 0.6f;  // the card lands first

}  // namespace

void FragmentBar::Count(int from, int to, int most) {
  const int shown = std::min(to, most);
  from = std::clamp(from, 0, shown);
  engine::Tweens::KillOwner(this);
  fill_->SetTint(shown < most ? kCollecting : kFull);
  auto part = [most](int count) { return most > 0 ? static_cast<float>(count) / static_cast<float>(most) : 0; };
  auto fill = [this](double now) {
    engine::Entity& bar = fill_->entity();
    const float way = bar.Parent()->Size().x;
    bar.SetActive(now > 0);
    bar.SetSize({std::max(bar.Size().y, way * static_cast<float>(now)), bar.Size().y});
  };
  fill(part(from));
  engine::Value(this, part(from), part(shown), 2.5f, fill).Owner(this).Delay(kPause).Ease(engine::Ease::OutQuad);
  CountText(from, shown, fmt::format("{{}} / {}", most));
}

void FragmentBar::CountExtra(int from, int to) {
  engine::Tweens::KillOwner(this);
  fill_->SetTint(kExtra);
  fill_->entity().SetActive(true);
  fill_->entity().SetSize({fill_->entity().Parent()->Size().x, fill_->entity().Size().y});
  CountText(from, to, "+{}");
}

void FragmentBar::CountText(int from, int to, std::string pattern) {
  auto write = [this, pattern](double now) { text_->SetText(fmt::format(fmt::runtime(pattern), std::llround(now))); };
  write(from);
  engine::Value(this, from, to, 2, write).Owner(this).Delay(kPause).Ease(engine::Ease::Linear);
}
