#pragma once
// At which tables strangers shine in gold, by their bet.

#include "leagues/NameInGoldController.h"

class InGameFakeNameInGold : public IFakeNameInGold {
 public:
  bool canShowNameInGold(const std::string& pid) const override;  // at the table of now, whoever it is
  MinMaxRange getRange() const override;
  void Init(const FakeNameInGoldConfiguration& config) override { tables_ = config.inGameData; }

 private:
  const InGameNameInGoldData* Table() const;  // null for one that takes no part

  std::vector<InGameNameInGoldData> tables_;
};
