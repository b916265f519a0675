#pragma once
// Ready answers to what another player has said, as the game server suggests them.

#include <string>
#include <vector>

#include "foundation/AbstractController.h"

class QuickSuggestionController : public AbstractController<QuickSuggestionController> {
 public:
  // Each is a kind, ":" and an id: "tt:3" a quick message, "em:7" an emoji, "gf:duck" a gift for that player.
  void showSuggestionToPlayer(int toUserIndex, const std::vector<std::string>& suggestMessage);
  void hideQuickChatPopup();
};
