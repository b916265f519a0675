#pragma once
// Tells the server which of the maker's other games has led the player here.

#include "foundation/AbstractController.h"

class CrossPromoController : public AbstractController<CrossPromoController> {
 public:
  void UpdateConversionData(const std::string& conversionData);  // JSON, as the service of attribution tells it
  void CheckAndSendCrossPromoData();                             // once the player is logged in; until a reply came

 protected:
  void Initialize() override;

 private:
  void OnAttributionDataSent(const std::string& sent);

  std::string attributionData_;  // not yet sent
};
extern template void AbstractController<CrossPromoController>::Make();
