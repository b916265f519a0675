#pragma once
#include "protocol/OutgoingMessages.h"
#include "rules/AbstractLocalKelsa.h"

struct RollReply;

// Plays a roll: the dice become the moves of the turn, or it goes on to the next player.
class DiceRollKelsa : public AbstractLocalKelsa {
 public:
  explicit DiceRollKelsa(DiceRollPacketParams diceRollPacket) : diceRollPacket_(std::move(diceRollPacket)) {}

  void StartKelsa(LocalGameState& game) override;
  bool ProcessUserInput(LocalGameState& game, const std::string& pid, const WsGameMessage<>& packet) override;
  void ProcessKelsa(LocalGameState& game) override;

 private:
  using Dice = std::vector<int>;

  Dice ChooseDice(const LocalGameState& game, const LocalGamePlayer& player, const Dice& reRoll) const;
  // As one move when the pair brings a pawn out together. Returns how many were added.
  static int AddMoves(const LocalGameState& game, LocalGamePlayer& player, const Dice& dice);
  // Shows the roll and leaves the choice to throw again.
  void OfferReRoll(LocalGameState& game, LocalGamePlayer& player, RollReply& reply);
  // The dice become the moves of the turn, or waste it. Returns whether they are a double.
  static bool TakeMoves(LocalGameState& game, LocalGamePlayer& player, RollReply& reply);
  void PlayRoll(LocalGameState& game, LocalGamePlayer& player, RollReply& reply);

  DiceRollPacketParams diceRollPacket_;
};
