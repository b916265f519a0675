#pragma once
// A player's first games, in which the dice fall as the app's tutorials explain them.

#include <vector>

namespace service {

struct Lesson {
  static constexpr int kSeat = 0;              // his, who begins
  using Dice = std::vector<std::vector<int>>;  // of one player, throw by throw; after them they fall freely
  Dice his, theirs;
  std::vector<int> prey;  // cells on which a stranger's pawns stand as the game begins
  bool isScripted;        // with gifts on the way
};

// The player has heard of that gift once he says anything.
bool NeedsNoAnswer(int gift);

inline bool IsScripted(const Lesson* lesson) { return lesson && lesson->isScripted; }

}  // namespace service
