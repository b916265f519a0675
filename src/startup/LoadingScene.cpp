#include "actions/AbstractAction.h"
#include "actions/ActionController.h"
#include "engine/Label.h"
#include "engine/Slider.h"
#include "engine/Template.h"
#include "engine/Time.h"
#include "startup/LoadingBar.h"
#include "startup/LoadingComponentHolder.h"
#include "startup/LoadingSceneComponent.h"
#include "startup/LoadingSteps.h"
#include "startup/LoginButtonHolderComponent.h"
#include "startup/LoginController.h"
#include "startup/SceneController.h"

COMPONENT(LoadingBar)
COMPONENT(LoadingComponentHolder)
COMPONENT(LoadingSceneComponent)
COMPONENT(LoginButtonHolderComponent)

void LoadingSceneComponent::OnStart() {
  LoginController::Instance().OnLoadingSceneLoad();
  SceneController::Instance().RunQueuedActions(SceneController::Instance().currentScene());
}

// ---- The bar

namespace {
constexpr float kEnoughToRest = 0.91f;  // from here on the bar only moves to its end
constexpr float kFull = 0.99f;
}  // namespace

void LoadingBar::OnStart() { SetValue(0); }

float LoadingBar::Value() const { return loadingProgress_->Value(); }

void LoadingBar::SetValue(float value) {
  loadingProgress_->SetValue(value);
  percentage_->SetText(fmt::format("{}%", std::clamp(static_cast<int>(value * 100), 0, 100)));
}

void LoadingBar::TurnOnGO(bool enable) {
  entity().SetActive(enable);
  StopLoadingAnim();
  if (enable) animation_ = Start(Animate());
}

void LoadingBar::UpdateLoadingPercentage(float percentageToAdd) {
  loadingBarPercentage_ += percentageToAdd;
  if (loadingBarPercentage_ > kFull) SetValue(1);
}

engine::Routine LoadingBar::Animate() {
  while (Value() < kEnoughToRest) {
    float next = Value() + loadingBarPercentage_ * engine::Time::Delta();
    SetValue(std::clamp(next, 0.0f, loadingBarPercentage_));
    co_await engine::NextFrame();
  }
}

// ---- What steps find

void LoginButtonHolderComponent::ShowLoadingSlider() { loadingBar_->TurnOnGO(true); }
void LoginButtonHolderComponent::HideLoadingSlider() { loadingBar_->TurnOnGO(false); }
void LoginButtonHolderComponent::UpdateLoadingPercentage(float percentageToAdd) {
  loadingBar_->UpdateLoadingPercentage(percentageToAdd);
}

void LoadingComponentHolder::OnCreate() {
  loginButtonHolderComponent_->entity().SetActive(false);
  loginButtonHolderComponent_->ShowLoadingSlider();
}

engine::Routine LoadingComponentHolder::RaiseBar() {
  co_await engine::EndOfFrame();
  ActionController::Instance().RunAction(UpdateLoginProgressAction::Create(0.9f));
}

ActionPtr UpdateLoginProgressAction::Create(float percentageToAdd) {
  return AtOnce("UpdateLoginProgressAction", [=](LoadingComponentHolder& screen) {
    screen.GetLoginButtonHolderComponent()->UpdateLoadingPercentage(percentageToAdd);
  });
}
