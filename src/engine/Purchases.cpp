#include "engine/Purchases.h"

#include <map>

namespace engine {
namespace {

class DesktopPurchases : public Purchases {
 public:
  void Register(const std::vector<Product>& products) override {
    for (const Product& one : products) products_[one.id] = one;
  }

 private:
  std::map<std::string, Product> products_;
};

}  // namespace

std::unique_ptr<Purchases> Purchases::Desktop() { return std::make_unique<DesktopPurchases>(); }

}  // namespace engine
