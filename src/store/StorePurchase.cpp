#include "store/StorePurchase.h"

#include "actions/ActionController.h"
#include "config/ExperimentController.h"
#include "engine/Service.h"
#include "foundation/Numbers.h"
#include "foundation/Telemetry.h"
#include "startup/PostUser.h"
#include "startup/UserDocument.h"
#include "store/PurchaseResult.h"
#include "store/StoreSteps.h"

namespace {

engine::Purchases& Platform() { return engine::The<engine::Purchases>(); }

}  // namespace

void StorePurchase::Initialize() {
  Platform().OnPurchase.Add(this, &StorePurchase::OnPurchase);
  UserController::Instance().OnUserGetComplete.Add(this, [] { Platform().TellOpen(); });
}

void StorePurchase::Buy(const std::string& productId) {
  Telemetry::Count({"debug", 1, "purchase", "started", productId});
  Platform().Buy(productId);
}

void StorePurchase::OnPurchase(const engine::Purchase& purchase) {
  if (purchase.result != engine::Purchase::Result::Paid) {
    if (purchase.result == engine::Purchase::Result::Failed)
      Run(ActionShowPaymentValidatePopup::Create(2, purchase.productId, 0, 0, ""));
    return PaymentSucsessfull.Raise(false, "", purchase.productId);
  }
  if (!UserController::GetCurrentUser() || !asked_.insert(purchase.transactionId).second) return;
  PostUser<PurchaseResponse>(*this, "/user/purchase",
                             {{"packId", purchase.productId}, {"transactionId", purchase.transactionId}},
                             {this, [this, purchase](auto& reply) { OnAnswer(purchase, reply); }});
}

void StorePurchase::OnAnswer(const engine::Purchase& purchase, ResponsePayload<PurchaseResponse>& reply) {
  asked_.erase(purchase.transactionId);
  const bool isBooked = reply.Success && reply.Payload && UserController::GetCurrentUser();
  Telemetry::Count({"debug", 1, "purchase", isBooked ? "booked" : "open", purchase.productId});
  if (isBooked) {
    Platform().Finish(purchase.transactionId);
    TakePurchase(*reply.Payload);
  } else {
    const std::string price = Platform().PriceText(purchase.productId);
    Run(ActionShowPaymentValidatePopup::Create(2, purchase.productId, 0, 0, price.empty() ? "?" : price));
  }
  PaymentSucsessfull.Raise(isBooked, purchase.transactionId, purchase.productId);
}

std::string StorePurchase::PriceText(const std::string& productId, const std::vector<double>& prices) const {
  if (ExperimentController::Instance().GetVariantForExperiment(ExperimentNames::LOCAL_CURRENCIES) >= 2)
    if (std::string local = Platform().PriceText(productId); !local.empty()) return local;
  const bool isDollar = TheUser().GetLocaleCurrencySymbol() == "$";
  const std::size_t place = isDollar ? 1 : 0;
  if (place >= prices.size()) return "";
  return (isDollar ? "$" : "₹") + Utils::GetLocaleNumber(prices[place]);
}
