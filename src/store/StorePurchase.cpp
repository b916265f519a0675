#include "store/StorePurchase.h"

#include "actions/ActionController.h"
#include "config/ExperimentController.h"
#include "engine/Service.h"
#include "foundation/Numbers.h"
#include "foundation/Telemetry.h"
#include "player/PostUser.h"
#include "player/UserDocument.h"
#include "startup/SceneController.h"
#include "store/PurchaseResult.h"
#include "store/StoreSteps.h"

template void AbstractController<StorePurchase>::Make();

namespace {

engine::Purchases& Platform() { return engine::The<engine::Purchases>(); }

}  // namespace

void StorePurchase::Initialize() { Platform().OnPurchase.Add(this, &StorePurchase::OnPurchase); }

void StorePurchase::TellOpen() { Start(TellOpenInLobby()); }

engine::Routine StorePurchase::TellOpenInLobby() {
  co_await engine::Until([] {
    const SceneController& scenes = SceneController::Instance();
    return scenes.IsLobbyLoaded() && scenes.IsPopupSceneLoaded();
  });
  Platform().TellOpen();
}

void StorePurchase::Buy(const std::string& productId) {
  Telemetry::Count({"debug", 1, "purchase", "started", productId});
  for (const auto& [transactionId, purchase] : paid_)
    if (purchase.productId == productId) return Book(engine::Purchase(purchase));
  Platform().Buy(productId);
}

void StorePurchase::OnPurchase(const engine::Purchase& purchase) {
  if (purchase.result == engine::Purchase::Result::Paid) return Book(purchase);
  if (purchase.result == engine::Purchase::Result::Failed)
    Run(ActionShowPaymentValidatePopup::Create(2, purchase.productId, 0, 0, ""));
  PaymentSucsessfull.Raise(false, "", purchase.productId);
}

void StorePurchase::Book(const engine::Purchase& purchase) {
  const UserModel* user = UserController::GetCurrentUser();
  if (!user) return;
  if (booked_.contains(purchase.transactionId)) return Platform().Finish(purchase.transactionId);
  paid_[purchase.transactionId] = purchase;
  if (!asked_.insert(purchase.transactionId).second) return;
  hasAskedForSeveral_ |= asked_.size() > 1;
  PostUser<PurchaseResponse>(
      *this, "/user/purchase", {{"packId", purchase.productId}, {"transactionId", purchase.transactionId}},
      {this, [this, purchase, pid = user->Pid](auto& reply) { OnAnswer(purchase, pid, reply); }});
}

void StorePurchase::OnAnswer(const engine::Purchase& purchase, const std::string& pid,
                             ResponsePayload<PurchaseResponse>& reply) {
  asked_.erase(purchase.transactionId);
  const bool isBooked = reply.Success && reply.Payload;
  Telemetry::Count({"debug", 1, "purchase", isBooked ? "booked" : "open", purchase.productId});
  if (isBooked) {
    paid_.erase(purchase.transactionId);
    booked_.insert(purchase.transactionId);
    Platform().Finish(purchase.transactionId);
    if (TheUser().Pid == pid) TakePurchase(*reply.Payload);  // else it is in the document of him who has paid
  } else {
    const std::string price = Platform().PriceText(purchase.productId);
    Run(ActionShowPaymentValidatePopup::Create(2, purchase.productId, 0, 0, price.empty() ? "?" : price));
  }
  PaymentSucsessfull.Raise(isBooked, purchase.transactionId, purchase.productId);
  // The balance of the last answer may be older than that of one before it.
  if (asked_.empty() && std::exchange(hasAskedForSeveral_, false)) UserController::Instance().FetchPlayerReceipt();
}

std::string StorePurchase::PriceText(const std::string& productId, const std::vector<double>& prices,
                                     const char* rupees) const {
  if (ExperimentController::Instance().GetVariantForExperiment(ExperimentNames::LOCAL_CURRENCIES) >= 2)
    if (std::string local = Platform().PriceText(productId); !local.empty()) return local;
  const bool isDollar = TheUser().GetLocaleCurrencySymbol() == "$";
  const std::size_t place = isDollar ? 1 : 0;
  if (place >= prices.size()) return "";
  return (isDollar ? "$" : rupees) + Utils::GetLocaleNumber(prices[place]);
}
