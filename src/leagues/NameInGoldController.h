#pragma once
// Whose names are written in gold.

#include <map>
#include <memory>

#include "config/SmallConfigurations.h"
#include "foundation/AbstractController.h"
#include "foundation/Enums.h"

// A place where strangers are met, some of whom shine as well.
class IFakeNameInGold {
 public:
  virtual ~IFakeNameInGold() = default;
  virtual bool canShowNameInGold(const std::string& pid) const = 0;  // whether any do there now
  virtual MinMaxRange getRange() const = 0;  // percent of them, as the season begins and as it ends
  virtual void Init(const FakeNameInGoldConfiguration& config) = 0;
};

class NameInGoldController : public AbstractController<NameInGoldController> {
 public:
  bool HasNameInGold(const std::string&) const { return false; }  // a player, by his id
  // In place of the one that the place had.
  void RegisterFakeNameInGold(std::unique_ptr<IFakeNameInGold> feature, FakeNameInGoldType type);

 private:
  std::map<FakeNameInGoldType, std::unique_ptr<IFakeNameInGold>> FakeNameInGoldFeatures;
};
