#include "store/OfferTimer.h"

#include "engine/Entity.h"
#include "engine/Label.h"
#include "foundation/Clock.h"
#include "localisation/LanguageManager.h"

COMPONENT(OfferTimer)

void OfferTimer::RunTo(std::int64_t end, engine::Callback<> onEnd) {
  end_ = end;
  onEnd_ = std::move(onEnd);
  entity().SetActive(true);
  Cancel("second");
  Every("second", 1, 1, [this] {
    if (ShowLeft() > 0) return;
    Cancel("second");
    std::exchange(onEnd_, {})();
  });
  ShowLeft();
}

void OfferTimer::Hide() {
  Cancel("second");
  entity().SetActive(false);
}

std::int64_t OfferTimer::ShowLeft() {
  const std::int64_t left = end_ - Utils::MillisecondsNow();
  const std::string time = Utils::TimeLeft(left);
  text_->SetText(token_.empty() ? time : LanguageManager::Instance().GetText(token_, {{"NUM", time}}));
  return left / 1000;
}
