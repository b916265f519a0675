#include "board/BoardNotices.h"

#include "board/Pawn.h"
#include "board/Side.h"
#include "engine/Animator.h"
#include "engine/Canvas.h"
#include "engine/Label.h"
#include "engine/Template.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "localisation/QJLanguageSupport.h"

COMPONENT(NotificationTextInitializer)
COMPONENT(BoardToastNotification)
COMPONENT(CenterNotifTween)
COMPONENT(HintTooltip)
COMPONENT(ToolTip)
COMPONENT(ToolTipInCard)
COMPONENT(PulsatingAnimation)

// ---- Texts

void NotificationTextInitializer::OnStart() {
  if (indexToShow != -1) SetDefaultShow(indexToShow);
}

void NotificationTextInitializer::Fill(const std::vector<std::pair<std::string, std::string>>& patterns) {
  engine::Ref<engine::Label> label = entity().Get<engine::Label>();
  QJLanguageSupport::Of(*label).RefreshEvent(false);
  std::string text = label->Text();
  for (const auto& [pattern, value] : patterns)
    for (std::size_t at = 0; !pattern.empty() && (at = text.find(pattern, at)) != std::string::npos; at += value.size())
      text.replace(at, pattern.size(), value);
  label->SetText(text);
}

void NotificationTextInitializer::GenerateText(const Parameters& parameters) {
  std::vector<std::pair<std::string, std::string>> patterns;
  for (const auto& [name, value] : parameters) patterns.emplace_back("%" + name + "%", value);
  Fill(patterns);
}

void NotificationTextInitializer::GenerateTextSingle(const std::string& colorValue, const std::string& colorKeyString,
                                                     const std::string& valueString,
                                                     const std::string& valueKeyString) {
  if (valueString.empty()) return Fill({{colorKeyString, colorValue}});
  Fill({{colorKeyString, colorValue}, {valueKeyString, valueString}});
}

void NotificationTextInitializer::SetDefaultShow(int expValue) {
  indexToShow = expValue;
  if (expValue != -1) GenerateText({{"VALUE", fmt::format("<sprite={}>", expValue)}});
}

void BoardToastNotification::SetNotification(const std::string& token,
                                             const NotificationTextInitializer::Parameters& parameters) {
  Cancel("hide");
  entity().SetActive(true);
  Write(*text_, token);
  text_->entity().GetOrAdd<NotificationTextInitializer>()->GenerateText(parameters);
  After("hide", 2.5, [this] { Hide(); });
}

void BoardToastNotification::Hide() { entity().SetActive(false); }

void BoardToastNotification::OnEnable() {
  if (task_) task_->SetAlpha(0);
}

void BoardToastNotification::OnDisable() {
  if (task_) task_->SetAlpha(1);
}

void ToolTipInCard::SetLocaleKey(const std::string& locale_key) { Write(*Text, locale_key); }

// ---- Animation

void CenterNotifTween::OnEnable() { engine::ScaleTo(&entity(), 1, 0.3f); }
void CenterNotifTween::OnDisable() {
  engine::Tweens::Kill(&entity());
  entity().SetLocalScale(0);
}

void ToolTip::OnEnable() {
  if (toolTipAnim_) toolTipAnim_->Play("show_tooltip");
}
void ToolTip::OnDisable() {
  if (toolTipAnim_) toolTipAnim_->Play("toolTip_Hide");
}

void PulsatingAnimation::OnFrame() {
  const double beat = std::fmod(engine::Time::Now() * pulseSpeed, 2);
  const float scale = engine::Lerp(minScale, maxScale, float(1 - std::abs(beat - 1)));
  entity().SetLocalScale({scale, scale, 1});
}

// ---- Cell bubble

void HintTooltip::Initialize(const engine::Color& color, const engine::Ref<Pawn>& pawn) {
  tooltipPawn = pawn;
  SetTooltipColor(color);
}

void HintTooltip::SetTooltipColor(const engine::Color& color) {
  tooltipColor = color;
  ChooseSprite();
}

void HintTooltip::SetTooltipHint(int move1, int move2) {
  if (move1 == 0 && move2 == 0) return;
  move1_ = move1;
  move2_ = move2;
  isComposite_ = move1 >= 1 && move2 >= 1;
  ChooseSprite();
  if (!hintText) return;
  hintText->SetText(isComposite_               ? fmt::format("{}+{}", move1, move2)
                    : move2 == 0               ? std::to_string(move1)
                    : move1 == 0 && move2 >= 1 ? std::to_string(move2)
                                               : "");
}

void HintTooltip::ChooseSprite() {
  const std::optional<Side> side = SideOf(tooltipColor);
  if (!side || !hintSprite) return;
  const std::array single = {&RedTooltipSingleContainer, &GreenTooltipSingleContainer, &BlueTooltipSingleContainer,
                             &YellowTooltipSingleContainer};
  const std::array composite = {&RedTooltipCompositeContainer, &GreenTooltipCompositeContainer,
                                &BlueTooltipCompositeContainer, &YellowTooltipCompositeContainer};
  hintSprite->SetSprite(*ForSide(isComposite_ ? composite : single, *side));
}

void HintTooltip::OnTap() {
  if (tooltipPawn) tooltipPawn->OnTooltipClicked(move1_, move2_, isComposite_);
}

float HintTooltip::GetDistance(const engine::Vec3& position) const {
  return engine::Length(position.Flat() - entity().Position().Flat());
}
