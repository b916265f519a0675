#pragma once
// A popup that shows what a pack has granted.

#include "engine/Object.h"

struct SequentialGrant;

class IGrantPopup {
 public:
  virtual ~IGrantPopup() = default;
  virtual bool CheckIfGrantSpritesAreReady(const SequentialGrant& grantItems) const = 0;
  virtual void SetGrantItems(const SequentialGrant& grantItems) = 0;
};

// Once the pictures of it have come.
void ShowStarterPackPopup(const engine::Ref<IGrantPopup>& storeReward, const SequentialGrant& grantItems);
