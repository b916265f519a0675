#pragma once
// Whose names are written in gold.

#include "foundation/AbstractController.h"

class NameInGoldController : public AbstractController<NameInGoldController> {
 public:
  bool HasNameInGold(const std::string&) const { return false; }  // a player, by his id
};
