#pragma once
// What the winner gets besides the coins, over the result: a chest, and coins for the piggy bank.

#include "engine/Component.h"
#include "engine/Entity.h"

struct WinMeta;

class ResultPopupChestLayer : public engine::Component {
 public:
  void ShowChest(const WinMeta& results, const engine::Callback<>& animationCompleteCallback) {
    animationCompleteCallback();
  }
  void HideChestStuff() { entity().SetActive(false); }
};

class ResultPopupPiggyLayer : public engine::Component {
 public:
  void ShowPiggy(const WinMeta& results, const engine::Callback<>& animationCompleteCallback) {
    animationCompleteCallback();
  }
  void HidePiggyStuff() { entity().SetActive(false); }
};
