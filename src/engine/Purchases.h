#pragma once
// The platform's store, where things are bought for real money.

#include <memory>
#include <string>
#include <vector>

#include "engine/World.h"

namespace engine {

struct Product {
  std::string id;
  std::vector<double> prices;  // as configured, until the store has told its own
};

class Purchases : public System {
 public:
  static std::unique_ptr<Purchases> Desktop();

  // Must have happened before one is bought. The service may still be starting.
  virtual void Register(const std::vector<Product>& products) = 0;
};

}  // namespace engine
