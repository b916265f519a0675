#pragma once
// The piggy bank: won games put coins into a wallet of its own, up to a limit that grows with the player's level.

#include <cstdint>

#include "foundation/AbstractController.h"

struct PiggyWalletConfig;

class PiggyController : public AbstractController<PiggyController> {
 public:
  bool IsPiggyFeaturePresent() const;
  const PiggyWalletConfig* getCurrentPiggyCurrentPack() const;  // for the player's level; null for none
  std::int64_t MaxWalletLimit() const;                          // 0 for none
  bool IsPiggyFull() const;

  void IncrementPiggyWallet(std::int64_t amount);  // by a won game
  void setOldPiggyBalance();                       // before a game
  std::int64_t OldBalance() const { return oldBalance_; }

 private:
  std::int64_t oldBalance_ = 0;
};
