#include "lobby/PopupBase.h"

#include "engine/Entity.h"

void PopupBase::OnCreate() {
  popupComponent_ = entity().Get<PopupComponent>();
  initialScaleOnAwake_ = entity().LocalScale();
}

void PopupBase::OnEnable() {
  if (!callOnEnable) return;
  if (auto view = entity().Get<IPopupEnable>()) view->OnPopupEnable();
}
