#include "session/InGameFakeNameInGold.h"

#include "session/Game.h"
#include "session/GameController.h"

const InGameNameInGoldData* InGameFakeNameInGold::Table() const {
  const Game* game = GameController::Instance().Game();
  if (!game) return nullptr;
  const auto found = std::ranges::find(tables_, game->BetAmount, &InGameNameInGoldData::betAmount);
  return found == tables_.end() ? nullptr : &*found;
}

bool InGameFakeNameInGold::canShowNameInGold(const std::string&) const {
  const Game* game = GameController::Instance().Game();
  if (!game || game->IsOfflineGame || game->GameType == GameType::TYPE_PRIVATE) return false;
  const bool isWithFriends = game->GameType == GameType::TYPE_2v2 && game->TeamPartnerType == TeamPartnerType::FRIENDS;
  return !isWithFriends && Table();
}

MinMaxRange InGameFakeNameInGold::getRange() const {
  const InGameNameInGoldData* table = Table();
  return table ? table->range : MinMaxRange();
}
