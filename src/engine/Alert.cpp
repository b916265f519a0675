#include "engine/Alert.h"

#include "engine/Device.h"
#include "engine/Label.h"
#include "engine/Template.h"
#include "engine/Touch.h"

namespace engine {

COMPONENT(Alert)

void Alert::Show(const AlertContent& content, Callback<bool> done) {
  const Ref<Entity> entity = Template::Find("ui/Alert").Make();
  entity->Persist();
  Alert& alert = *entity->Get<Alert>();
  alert.title_->SetText(content.title);
  alert.body_->SetText(content.body);
  alert.positive_->SetText(content.positiveText);
  alert.negative_->SetText(content.negativeText);
  alert.done_ = std::move(done);
}

void Alert::OnCreate() { BackKey::OnPressed().Add(this, &Alert::OnBack); }
void Alert::OnDestroy() { BackKey::OnPressed().Remove(this, &Alert::OnBack); }

void Alert::OnBack() {
  BackKey::Take();
  Answer(false);
}

void Alert::Answer(bool isPositive) {
  Destroy(entity());
  done_(isPositive);
}

}  // namespace engine
