#include "profile/Flag.h"

#include "config/ConfigurationController.h"
#include "engine/Template.h"

COMPONENT(Flag)

void Flag::SetFlag(const std::string& flagId) {
  const Country& country = ConfigurationController::Instance().GetCountriesConfiguration().GetCountryById(flagId);
  flag_->SetSprite(engine::Sprite::Find("CountryFlags/" + country.icon));
}
