#pragma once
#include "rules/AbstractLocalKelsa.h"

// Waits for the player whose turn it is; he may take his time.
class UserInputKelsa : public AbstractLocalKelsa {
 public:
  void StartKelsa(LocalGameState&) override {}
  bool ProcessUserInput(LocalGameState& game, const std::string& pid, const WsGameMessage<void>& packet) override;
  void ProcessKelsa(LocalGameState&) override {}
};
