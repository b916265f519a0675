#pragma once
// The flag of a player's country.

#include <string>

#include "engine/Image.h"

class Flag : public engine::Component {
 public:
  void SetFlag(const std::string& flagId);  // the country's; empty for a player without one

 private:
  engine::Ref<engine::Image> flag_;

  FIELDS(flag_)
};
