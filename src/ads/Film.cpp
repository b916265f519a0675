#include "ads/Film.h"

#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Template.h"
#include "engine/Time.h"
#include "engine/Touch.h"

COMPONENT(Film)

engine::Ref<Film> Film::Show(float seconds) {
  const engine::Ref<engine::Entity> made = engine::Template::Find("ads/Film").Make();
  made->Persist();
  Film& film = *made->Get<Film>();
  film.seconds_ = seconds;
  return engine::Ref<Film>(&film);
}

void Film::OnCreate() { engine::BackKey::OnPressed().Add(this, &Film::OnBack); }
void Film::OnStart() { Start(Run()); }
void Film::OnDestroy() { engine::BackKey::OnPressed().Remove(this, &Film::OnBack); }

void Film::OnBack() {
  engine::BackKey::Take();
  if (closeButton->IsActive()) Close();
}

engine::Routine Film::Run() {
  const double end = engine::Time::Now() + seconds_;
  for (double left = seconds_; left > 0; left = end - engine::Time::Now()) {
    ring->SetFill(static_cast<float>(left) / seconds_);
    number->SetText(std::to_string(static_cast<int>(std::ceil(left))));
    co_await engine::NextFrame();
  }
  ring->entity().Parent()->SetActive(false);
  closeButton->SetActive(false);
  OnEnded.Raise();
}

void Film::ShowReward(bool isPaid) {
  tick->SetActive(isPaid);
  closeButton->SetActive(true);
}

void Film::Close() {
  OnClosed.Raise();
  engine::Destroy(entity());
}
