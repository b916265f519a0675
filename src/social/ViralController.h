#pragma once
// Lucky keys between friends: those that the player sends, and those that he uses.

#include <string>
#include <vector>

#include "foundation/AbstractController.h"

class ViralController : public AbstractController<ViralController> {
 public:
  // To friends, by InvitableFriend::GetUserId. False when nothing goes out; `done` tells whether the server has taken
  // them.
  bool SendViral(std::vector<std::string> recipients, engine::Callback<bool> done = {});
  engine::Event<> OnViralKeySent;
};
extern template void AbstractController<ViralController>::Make();
