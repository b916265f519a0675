#pragma once
// What a payment or a gift has brought, or that it is still on its way.

#include "lobby/PopupBase.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

class PaymentFeedback : public PopupBase, public IPopupEnable {
 public:
  void SetSuccess(const std::string& currencyType, std::int64_t before, std::int64_t now);
  void SetPaymentFailedLayer(const std::string& packageId, const std::string& price);  // it is still on its way
  void SetRetryPurchaseLayer();
  void OnPopupEnable() override;
  void OnAdsButtonClicked();
  void ContinueClicked();

 private:
  void ShowText(const char* header, const char* body, const std::string& name = "", const std::string& value = "");

  engine::Ref<engine::Label> header_, body_, before_, now_;
  engine::Ref<engine::Image> picture_;
  engine::Ref<engine::Entity> balance_;
  engine::Ref<engine::Button> adsButton_;

  OPERATIONS(OnAdsButtonClicked, ContinueClicked)
  FIELDS(header_, body_, before_, now_, picture_, balance_, adsButton_)
};
