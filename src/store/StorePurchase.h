#pragma once
// Buying for real money: the platform's store takes the money, and the server books each payment once and tells what it
// has brought. A payment that the server hasn't answered is booked after the next login.

#include <set>

#include "engine/Purchases.h"
#include "foundation/AbstractController.h"

struct PurchaseResponse;
template <class T>
struct ResponsePayload;

class StorePurchase : public AbstractController<StorePurchase> {
 public:
  void Buy(const std::string& productId);
  // The end of each purchase: whether the player has what he wanted, the transaction and the product. Listeners may
  // leave out the last ones.
  engine::Event<bool, const std::string&, const std::string&> PaymentSucsessfull;

  // As the player reads it: in his own currency, or that of two configured prices, rupees and dollars, which is his.
  std::string PriceText(const std::string& productId, const std::vector<double>& prices) const;

 protected:
  void Initialize() override;

 private:
  void OnPurchase(const engine::Purchase& purchase);
  void OnAnswer(const engine::Purchase& purchase, ResponsePayload<PurchaseResponse>& reply);

  std::set<std::string> asked_;  // transactions that wait for an answer
};
