#pragma once
// The states of a room around its game.

#include "rules/AbstractLocalKelsa.h"

// Waits for the message that starts the game, and fills seats with computer players.
class PreGameStartKelsa : public AbstractLocalKelsa {
 public:
  void StartKelsa(LocalGameState&) override {}
  bool ProcessUserInput(LocalGameState& game, const std::string& pid, const WsGameMessage<void>& packet) override;
  void ProcessKelsa(LocalGameState& game) override;
  std::shared_ptr<AbstractLocalKelsa> GetNextKelsa(LocalGameState& game) override;

 private:
  void SeatBots();

  bool startGame_ = false;
  int botCount_ = 0;
};

// The game begins, if there are two to play it.
class BootCollectKelsa : public AbstractLocalKelsa {
 public:
  void StartKelsa(LocalGameState& game) override;
  void ProcessKelsa(LocalGameState& game) override;
  std::shared_ptr<AbstractLocalKelsa> GetNextKelsa(LocalGameState& game) override;
};

// Gives the last places and tells how the game came out.
class GameEndKelsa : public AbstractLocalKelsa {
 public:
  void StartKelsa(LocalGameState& game) override;
  void ProcessKelsa(LocalGameState& game) override;
  std::shared_ptr<AbstractLocalKelsa> GetNextKelsa(LocalGameState& game) override;
};

// Nothing happens here any more.
class IdleKelsa : public AbstractLocalKelsa {
 public:
  void StartKelsa(LocalGameState&) override {}
  void ProcessKelsa(LocalGameState&) override {}
  std::shared_ptr<AbstractLocalKelsa> GetNextKelsa(LocalGameState& game) override;
};
