#include "profile/CountrySelectPopup.h"

#include "config/ConfigurationController.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "foundation/Quennet.h"
#include "foundation/SoundManager.h"
#include "profile/Flag.h"

COMPONENT(CountryCard)
COMPONENT(CountrySelectPopup)

void CountryCard::Setup(const ::Country& country) {
  country_ = country;
  CountryText->SetText(country.GetName());
  Flag->SetFlag(country.id);
  Deselect();
}

void CountryCard::Select() {
  PlaySound(SOUNDS::CLICK_1);
  TickGroup->SetActive(true);
  CardBg->SetActive(false);
}

void CountryCard::Deselect() {
  TickGroup->SetActive(false);
  CardBg->SetActive(true);
}

void CountrySelectPopup::PopulateMenu() {
  CountriesConfiguration& all = ConfigurationController::Instance().GetCountriesConfiguration();
  Menu->ClearCells();
  Menu->StopMovement();
  Menu->ResetFillAction();
  Menu->OnFill.Add(this, &CountrySelectPopup::OnFill);
  all.Sort(SelectedCountry);
  Menu->totalCount = static_cast<int>(all.countries.size());
  Menu->RefillCells();
}

void CountrySelectPopup::OnFill(int index, const engine::Ref<engine::Entity>& item) {
  const auto& countries = ConfigurationController::Instance().GetCountriesConfiguration().countries;
  const engine::Ref<CountryCard> card = item->Get<CountryCard>();
  item->SetActive(true);
  card->Setup(countries[static_cast<std::size_t>(index)]);
  if (card->GetCountry().id == SelectedCountry.id) {
    prevSelectedCard = card;
    card->Select();
  }
  card->Tap->click.Clear();
  card->Tap->click.Add(this, [this, card] {
    if (prevSelectedCard) prevSelectedCard->Deselect();
    SelectedCountry = card->GetCountry();
    prevSelectedCard = card;
    card->Select();
  });
}
