#include "tutorials/DiceDs.h"

#include "board/DiceSkin.h"
#include "engine/Image.h"
#include "engine/Particles.h"
#include "engine/Time.h"
#include "foundation/Parts.h"
#include "foundation/SoundManager.h"
#include "tutorials/Glide.h"

using engine::Vec2;

COMPONENT(DiceDs)

namespace {
constexpr float kSlow = 100, kFast = 800;  // degrees a second
}

void DiceDs::SetSkin(const std::string& diceId) {
  m_diceId = diceId;
  StopAllRoutines();
  if (!m_diceSkin->ShowDice(diceId)) Start(WaitForSkin());
}

engine::Routine DiceDs::WaitForSkin() {
  constexpr int kRounds = 10;
  for (int seconds = 1; seconds <= kRounds; ++seconds) {
    co_await engine::Seconds(seconds);
    if (m_diceSkin->ShowDice(m_diceId)) co_return;
  }
}

void DiceDs::OnFrame() {
  constexpr float kTurnEvery = 0.03f;  // seconds: every second frame is smooth enough, and half the work
  sinceTurn_ += engine::Time::Delta();
  if (sinceTurn_ < kTurnEvery) return;
  const float turn = m_rotationSpeed * std::exchange(sinceTurn_, 0.0f);
  m_rotationParent->SetLocalTurn(engine::Turn::About({0, -1, 0}, turn) * m_rotationParent->LocalTurn());
}

void DiceDs::OnPress(const engine::Touch&) { m_onDiceSelected(*this); }

void DiceDs::ShowTick(bool isShown) { Show(m_greenTick, isShown); }

void DiceDs::PutAt(Vec2 place, float scale) {
  m_rotationSpeed = kSlow;
  entity().SetActive(true);
  entity().SetAnchored(place);
  entity().SetLocalScale(scale);
  m_logoSprite->SetAlpha(0);
}

engine::Routine DiceDs::FlyIn(Vec2 place, float seconds) {
  trailParticle->Play();
  co_await MoveTo(place, 1, seconds, engine::Ease::InQuad);
  trailParticle->Stop();
}

engine::Routine DiceDs::MoveTo(Vec2 place, float scale, float seconds, engine::Ease ease) {
  const Vec2 from = entity().Anchored();
  const float fromScale = entity().LocalScale().x;
  return Glide(seconds, ease, [=, this](float way) {
    entity().SetAnchored(from + (place - from) * way);
    entity().SetLocalScale(fromScale + (scale - fromScale) * way);
  });
}

engine::Routine DiceDs::DoCrazyRotate() {
  PlayInGame(SOUNDS::FTUE_DS_3_DICE_ROTATION);
  m_rotationSpeed = kFast;
  co_await engine::Seconds(0.25);
  m_rotationSpeed = kSlow;
  co_await engine::Seconds(0.1);
}

engine::Routine DiceDs::ShakeAndHide() {
  const Vec2 here = entity().Anchored();
  const float size = entity().LocalScale().x;
  for (int pulse = 0; pulse < 6; ++pulse) {
    entity().SetLocalScale(size);
    co_await MoveTo(here, 0.9f * size, 0.05f, engine::Ease::Linear);
  }
  co_await MoveTo(here, 0, 0.05f, engine::Ease::Linear);
  co_await MoveTo(here, 1.2f * size, 0.05f, engine::Ease::Linear);
  entity().SetActive(false);
}

// Called once the die has come to rest.
engine::Routine DiceDs::FadeInLogo() {
  return Glide(0.5f, engine::Ease::Linear, [this](float way) { m_logoSprite->SetAlpha(way); });
}
