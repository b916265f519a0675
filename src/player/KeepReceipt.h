#pragma once

#include "player/Receipts.h"
#include "player/UserController.h"

// Stores the parts that many answers have in common: the right to join a table, and the bets. Their money isn't stored
// here, since each feature shows it in its own way.
inline void KeepReceipt(const GenericReceiptGetResponse& reply) {
  UserModel* user = UserController::GetCurrentUser();
  if (!user) return;
  user->SetReceipt(reply.Receipt);
  if (!reply.daruBets.empty()) user->daruBets = reply.daruBets;
}
