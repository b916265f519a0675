#include "store/StoreSection.h"

#include "engine/Template.h"
#include "store/OfferTimer.h"

COMPONENT(StoreSection)

BuyPopupCardnew& StoreSection::Card(int place) {
  const engine::Ref<engine::Entity> card = cards_->Child(place);
  return *(card ? card : engine::Template::Find("store/Card").Make(cards_))->Get<BuyPopupCardnew>();
}

void StoreSection::Keep(int count) {
  for (const auto& card : cards_->Children())
    if (card->Index() >= count) engine::Destroy(card);
  entity().SetActive(count > 0);
}
