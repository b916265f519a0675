#include "lobby/ProfilePicComponent.h"

#include "chests/InventoryController.h"
#include "engine/Bundle.h"
#include "engine/Button.h"
#include "engine/Entity.h"
#include "engine/Image.h"
#include "engine/Template.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "foundation/Feedback.h"
#include "foundation/Questions.h"
#include "foundation/SoundManager.h"
#include "rules/GameRule.h"
#include "session/GamePlayer.h"

using engine::Color;

COMPONENT(ProfilePicComponent)

namespace {

constexpr float kFade = 0.3f;  // seconds

// While the fill is in a range, warnings pulse. Some colour the ring first.
struct Warning {
  float above, below;
  Color color;
  float seconds;  // 0 keeps the colour
};
constexpr std::array kWarnings = {Warning{0.45f, 0.5f, {1, 0.37f, 0.18f, 0.67f}, 1},
                                  Warning{0.25f, 0.3f, {0.92f, 0.16f, 0, 0.67f}, 0.5f}, Warning{0.1f, 0.15f, {}, 0}};

void ShowGroup(const engine::Ref<engine::Entity>& group, bool shown) {
  if (group) group->SetActive(shown);
}

}  // namespace

void ProfilePicComponent::OnCreate() {
  if (FillImage) fillImageInitialColor_ = FillImage->Tint();
  ResetUI();
}

void ProfilePicComponent::OnEnable() { HideTimer(); }

// ---- Who it is

void ProfilePicComponent::SetProfilePicture(const std::string& snuid, int sn_avatar_id, const std::string& picURL) {
  SnUid = snuid;
  SnAvatarId = std::to_string(sn_avatar_id);
}

void ProfilePicComponent::SetColor(const Color& color) {
  if (Border) Border->SetTint(color);
  if (DefaultAvatar) DefaultAvatar->SetTint(color);
}

void ProfilePicComponent::SetInventoryFrameId(const GamePlayer& player) {
  auto used = player.QuestAssetUsed.find("frame");
  SetInventoryFrameId(used == player.QuestAssetUsed.end() ? "default" : used->second);
}

void ProfilePicComponent::SetInventoryFrameId(const std::string& frameId) {
  if (frameId.empty() || frameId == frameId_ || !Frame) return;
  frameId_ = frameId;
  const auto bundle = InventoryController::Instance().GetFrameAssetBundle(frameId);
  const auto picture = bundle ? bundle->Load<engine::Sprite>(bundle->Name()) : std::nullopt;
  if (picture) Frame->SetSprite(*picture);
  Frame->entity().SetActive(picture.has_value());
  if (Border) Border->entity().SetActive(!picture);
}

void ProfilePicComponent::SetCrown() { ShowGroup(Crown, true); }
void ProfilePicComponent::DisableCrown() { ShowGroup(Crown, false); }
void ProfilePicComponent::PlayerLeftOn() { ShowGroup(PlayerLeft, true); }
void ProfilePicComponent::PlayerLeftOff() { ShowGroup(PlayerLeft, false); }

void ProfilePicComponent::ResetUI() {
  HideTimer();
  PlayerLeftOff();
  DisableCrown();
}

void ProfilePicComponent::SetClick(bool on) {
  if (const auto button = entity().Get<engine::Button>()) button->SetInteractable(on);
}

// ---- The ring

void ProfilePicComponent::HideTimer() {
  if (FillImage) FillImage->entity().SetActive(false);
}

void ProfilePicComponent::ProfilePictureTimer(float duration) {
  StopAllRoutines();
  Start(RunDown(duration));
}

engine::Routine ProfilePicComponent::RunDown(float duration) {
  if (isprofileTimer_ || !FillImage) co_return;
  engine::Tweens::Kill(FillImage);
  FillImage->SetTint(fillImageInitialColor_);
  FillImage->SetFill(1);
  FillImage->entity().SetActive(true);
  isTimerPlaying = false;
  _totalTimeDuration = duration;
  while (FillImage->Fill() > 0) {
    // A ring that was given less time than has passed has run out.
    const float left = _totalTimeDuration > 0 ? FillImage->Fill() - engine::Time::Delta() / _totalTimeDuration : 0;
    FillImage->SetFill(left);
    Warn(left);
    isprofileTimer_ = true;
    co_await engine::NextFrame();
  }
  OnTimerEnd(index_);
}

void ProfilePicComponent::Warn(float fill) {
  if (isTimerPlaying) return;
  for (const Warning& one : kWarnings) {
    if (fill <= one.above || fill >= one.below) continue;
    if (one.seconds > 0) engine::Tint(FillImage, one.color, one.seconds);
    Start(Pulse());
  }
}

engine::Routine ProfilePicComponent::Pulse() {
  SoundManager::Instance().PlaySound(SOUNDS::GENRIC_TIMER, SOUNDPOOL::GAME);
  if (isOwn_) Utils::VibrateDeviceForSecons(50);
  isTimerPlaying = true;
  const RuleType rule = Ask().ruleType();
  if (rule == RuleType::CLASSIC || rule == RuleType::PARCHEESI) co_await engine::Seconds(0.8);
  if (IsRush(rule)) co_await engine::Seconds(0.5);
  isTimerPlaying = false;
}

void ProfilePicComponent::ProfilePictureStopTimer() {
  StopAllRoutines();
  Start(FadeTimer());
}

engine::Routine ProfilePicComponent::FadeTimer() {
  if (!std::exchange(isprofileTimer_, false)) co_return;
  engine::Tweens::Kill(FillImage);
  const float step = FillImage->Alpha() / kFade;
  while (FillImage->Alpha() > 0) {
    FillImage->SetAlpha(std::max(FillImage->Alpha() - step * engine::Time::Delta(), 0.0f));
    co_await engine::NextFrame();
  }
}

void ProfilePicComponent::UpdateTimer(float newTimer) {
  if (FillImage) _totalTimeDuration = newTimer - _totalTimeDuration * (1 - FillImage->Fill());
}
