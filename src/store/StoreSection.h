#pragma once
// A title and its cards. Without cards it isn't there.

#include "engine/Component.h"
#include "engine/Entity.h"
#include "store/StoreCard.h"

class OfferTimer;

class StoreSection : public engine::Component {
 public:
  // A card for each; `show` fills it. Cards that are there already are used again.
  template <class List, class F>
  void Fill(const List& offers, F show) {
    int count = 0;
    for (const auto& one : offers) show(Card(count++), one);
    Keep(count);
  }
  void Clear() { Keep(0); }
  std::vector<engine::Ref<engine::Entity>> Cards() const { return cards_->Children(); }

  // At the right end of its title; none in most sections.
  const engine::Ref<OfferTimer>& Timer() const { return timer_; }

 private:
  BuyPopupCardnew& Card(int place);
  void Keep(int count);

  engine::Ref<engine::Entity> cards_;
  engine::Ref<OfferTimer> timer_;

  FIELDS(cards_, timer_)
};
