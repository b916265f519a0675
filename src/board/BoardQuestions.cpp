#include "board/BoardQuestions.h"

#include <algorithm>

#include "board/Side.h"
#include "session/GamePlayer.h"

namespace {

template <class Is>
const GamePlayer* FindPlayer(const Is& is) {
  for (const GamePlayer* one : AskGame().seatedPlayers())
    if (is(*one)) return one;
  return nullptr;
}

}  // namespace

const GamePlayer* PlayerAt(int playerIndex) {
  return FindPlayer([&](const GamePlayer& one) { return one.Index == playerIndex; });
}
const GamePlayer* PlayerOf(const std::string& pid) {
  return FindPlayer([&](const GamePlayer& one) { return one.Pid == pid; });
}

bool IsSafeLocation(int cellIndex) {
  const std::vector<int> safe = AskGame().safeLocations();
  return std::find(safe.begin(), safe.end(), cellIndex) != safe.end();
}

int SeatOf(int playerIndex) { return playerIndex == -1 ? -1 : (playerIndex - AskGame().indexShift() + 4) % 4; }

engine::Color ColorOf(int index, bool isPlayerIndex) {
  const engine::Color chosen = AskGame().chosenColor();
  if (index == -1) return chosen;
  const auto& order = Constants::GameColorOrder;
  auto first = std::find_if(order.begin(), order.end(), [&](auto& one) { return IsSameColor(one, chosen); });
  const int shift = first == order.end() ? 0 : static_cast<int>(first - order.begin());
  return order[(shift + (isPlayerIndex ? SeatOf(index) : index)) % 4];
}

bool IsPassAndPlay() { return AskGame().isOffline() && !AskGame().isComputerMode(); }
