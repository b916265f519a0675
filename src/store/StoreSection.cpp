#include "store/StoreSection.h"

#include "store/OfferTimer.h"

COMPONENT(StoreSection)

engine::Ref<engine::Entity> StoreSection::Place(int number) {
  const engine::Ref<engine::Entity> card = cards_->Child(number);
  return card ? card : card_.Make(cards_);
}

void StoreSection::Keep(int count) {
  for (const auto& card : cards_->Children())
    if (card->Index() >= count) engine::Destroy(card);
  entity().SetActive(count > 0);
}
