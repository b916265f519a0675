#pragma once
// Whose names are written in gold: those of players with the gold pass, which friends' states and rooms tell. Among
// strangers some shine as well, more of them as the season goes on.

#include <map>
#include <memory>
#include <span>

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
  bool HasNameInGold(const std::string& pid) const;
  // Who has been chosen once stays so while the app runs.
  void EvaluateAndAddToCache(std::span<const std::string> pids, FakeNameInGoldType type);
  void EvaluateAndAddToCache(const std::string& pid, FakeNameInGoldType type, bool actuallyNameInGold);
  // In place of the one that the place had.
  void RegisterFakeNameInGold(std::unique_ptr<IFakeNameInGold> feature, FakeNameInGoldType type);

 protected:
  void Initialize() override;

 private:
  void addRealNameInGoldToCache(const std::string& pid, bool value) { nameInGoldPids[pid] = value; }

  std::map<std::string, bool, std::less<>> nameInGoldPids;
  std::map<FakeNameInGoldType, std::unique_ptr<IFakeNameInGold>> FakeNameInGoldFeatures;
};
