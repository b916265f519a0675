#include "foundation/ButtonFeedback.h"

#include "engine/Device.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Service.h"
#include "engine/Template.h"

using namespace engine;

COMPONENT(ScalableButton)
COMPONENT(HandleButtonChangeState)
COMPONENT(GenericTextClickAction)

// ---- ScalableButton

void ScalableButton::OnStart() { initialScale_ = entity().LocalScale(); }

void ScalableButton::OnPress(const Touch& touch) {
  Button::OnPress(touch);
  entity().SetLocalScale(initialScale_ * 0.9f);
  isShrunk_ = true;
}

void ScalableButton::OnRelease(const Touch& touch) {
  Button::OnRelease(touch);
  Restore();
}

void ScalableButton::OnLeave(const Touch& touch) {
  Button::OnLeave(touch);
  Restore();
}

void ScalableButton::OnDisable() {
  Button::OnDisable();
  Restore();
}

void ScalableButton::Restore() {
  if (std::exchange(isShrunk_, false)) entity().SetLocalScale(initialScale_);
}

// ---- HandleButtonChangeState

void HandleButtonChangeState::OnStart() {
  button_ = entity().Get<Button>();
  image_ = entity().Get<Image>();
  Show(button_->Interactable());
}

void HandleButtonChangeState::OnFrame() {
  if (button_->Interactable() != lastStateInteractable_) Show(button_->Interactable());
}

void HandleButtonChangeState::Show(bool isInteractable) {
  lastStateInteractable_ = isInteractable;
  image_->SetSprite(isInteractable ? enabledSprite_ : disabledSprite_);
}

// ---- GenericTextClickAction

void GenericTextClickAction::OnClick(const Touch& touch) {
  Ref<Label> label = entity().Get<Label>();
  const Vec3 at = FromScreen(entity(), touch.at, entity().Position().z);
  const std::string link = label->LinkAt(entity().ToLocal(at).Flat());
  if (!link.empty()) The<Device>().OpenLink(link == "pp" ? privacyPolicyUrl_ : termsOfServiceUrl_);
}

void GenericTextClickAction::SetLinks(std::string privacyPolicyUrl, std::string termsOfServiceUrl) {
  privacyPolicyUrl_ = std::move(privacyPolicyUrl);
  termsOfServiceUrl_ = std::move(termsOfServiceUrl);
}
