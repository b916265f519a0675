#pragma once
// The platform's store, where things are bought for real money.
//
// Who has paid gets what he has bought, whatever happens meanwhile: a purchase stays open until the app says that it
// has been granted, and until then it is told again, also in later runs.

#include <memory>
#include <string>
#include <vector>

#include "engine/Event.h"
#include "engine/World.h"

namespace engine {

struct Product {
  std::string id;
  std::vector<double> prices;  // in rupees, then in dollars
};

struct Purchase {
  enum class Result { Paid, Cancelled, Failed };

  Result result = Result::Failed;
  std::string productId;
  std::string transactionId;  // of a paid one
};

class Purchases : public System {
 public:
  // Asks the player before he pays, with the device's own dialog. Every way out of it can be taken; without a network
  // a purchase fails.
  static std::unique_ptr<Purchases> Desktop();

  // Must have happened before one is bought. The service may still be starting.
  virtual void Register(const std::vector<Product>& products) = 0;
  // In the player's currency; 0 and empty while unknown
  virtual double Price(const std::string& productId) = 0;
  virtual std::string PriceText(const std::string& productId) = 0;

  virtual void Buy(const std::string& productId) = 0;
  virtual void TellOpen() = 0;  // once more
  virtual void Finish(const std::string& transactionId) = 0;
  Event<const Purchase&> OnPurchase;
};

}  // namespace engine
