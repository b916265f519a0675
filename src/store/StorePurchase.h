#pragma once
// Buying for real money: the platform's store takes the money, and the server books each payment once and tells what it
// has brought. A payment that the server hasn't answered is booked after the next login of him who has paid.

#include <map>
#include <set>

#include "engine/Purchases.h"
#include "foundation/AbstractController.h"
#include "foundation/OrderedMap.h"

struct PurchaseResponse;
template <class T>
struct ResponsePayload;

struct PriceSigns {
  const char* rupees = "₹";
  const char* dollars = "$";
};
inline constexpr PriceSigns kSpacedSigns{"₹ ", "$ "};

class StorePurchase : public AbstractController<StorePurchase> {
 public:
  // What he has paid for and not got yet isn't paid again: the server is asked once more.
  void Buy(const std::string& productId);
  void TellOpen();  // the player has logged in; he gets what is open in the lobby, where he sees it
  // The end of each purchase: whether the player has what he wanted, the transaction and the product. Listeners may
  // leave out the last ones.
  engine::Event<bool, const std::string&, const std::string&> PaymentSucsessfull;

  // As the player reads it: that of two configured prices, rupees and dollars, which is his; in his own currency where
  // an experiment wants that.
  std::string PriceText(const std::string& productId, const std::vector<double>& prices, PriceSigns signs = {}) const;
  // In his own currency whenever the platform knows it.
  std::string OwnPriceText(const std::string& productId, const std::vector<double>& prices,
                           PriceSigns signs = {}) const;

 protected:
  void Initialize() override;

 private:
  engine::Routine TellOpenInLobby();
  void OnPurchase(const engine::Purchase& purchase);
  void SetPayer(const std::string& of, const std::string& pid);
  void Book(const engine::Purchase& purchase);
  void OnAnswer(const engine::Purchase& purchase, const std::string& pid, ResponsePayload<PurchaseResponse>& reply);

  std::map<std::string, engine::Purchase> paid_;  // without an answer yet, by transaction
  std::set<std::string> asked_;                   // those of them that are on their way
  std::set<std::string> booked_;                  // which the platform may tell once more
  // Who has paid, by transaction, and who is about to, by product: the platform knows nobody. Kept over a restart.
  OrderedMap<std::string, std::string> payers_;
};
extern template void AbstractController<StorePurchase>::Make();
