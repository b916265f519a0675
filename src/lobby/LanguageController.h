#pragma once
// Which languages a player is offered who has not chosen one yet, and which of them first.

#include <vector>

#include "foundation/AbstractController.h"
#include "foundation/Telemetry.h"
#include "localisation/TextTable.h"

class LanguageController : public AbstractController<LanguageController> {
 public:
  // What people with such a device mostly speak comes first; by its language alone, or also by its country.
  std::vector<Languages> GetLanguagesOrder(bool byCountry = true) const;
  // Chooses the first one for him, where players are not left with the language of the texts.
  void SetDefaultLanguage();

  // With the locale and the language of the device.
  static void CountWithDevice(StatsRow row);
};
extern template void AbstractController<LanguageController>::Make();
