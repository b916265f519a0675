#pragma once
// What a room of the app's own server counts about its players, moves and captures, and how long a turn is shown.
// Computer players are not counted.

#include <string>

#include "rules/LocalGameState.h"

namespace RoomTelemetry {

// "bot" with computer players, else "simulation" or "offline"
std::string GetTrackingKingdom(const LocalGameState& game);
// "1v1", "2v2" or "4p" with computer players, else "custom_" and how many have joined
std::string GetTrackingPhylum(const LocalGameState& game);

int CalculatePawnCompletion(const LocalGameState& game, int index);  // 0 to 100; 100 for a free seat
// Before a move "from_base" or nothing, after it "home", "home_safe", "safe" or nothing.
std::string GetPawnTrackingVal(const LocalGameState& game, int position, bool initial);

// How far all have come, when `what` happens to the player.
void LogGameEnd(const LocalGameState& game, const LocalGamePlayer& player, const std::string& what, int count);
// A player's place, and how far all have come.
void CountGameEnd(const LocalGameState& game, const LocalGamePlayer& player, int rank);

// What the turn moved and captured so far. `kingdom` tells of the pawn's position, unless it captured.
void LogPawnMovementTracking(const LocalGameState& game, int index, const std::string& kingdom, int pawnId,
                             const std::string& from, int turnNumber);
// The same for automatic moves, with the positions of the pawns before them.
void LogPawnMovementTrackingForAuto(const LocalGameState& game, int index, const OrderedMap<int, int>& initialProgress,
                                    int turnNumber);

// In ms, with all its moves and captures
int GetTimeForPawnMovement(const LocalGameState& game, const std::vector<PawnProgressInfo>& progressDetails,
                           const std::vector<CaptureMetaInfo>& capturedDetails,
                           const std::vector<CaptureMetaInfo>& selfCaptureDetails);

}  // namespace RoomTelemetry
