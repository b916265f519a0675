#pragma once
// Parts that stand alike in several messages.

#include <array>
#include <string>
#include <vector>

#include "foundation/OrderedMap.h"
#include "protocol/PawnMovementInfo.h"
#include "protocol/WinMeta.h"
#include "rules/PawnIdentifier.h"

using PawnPositionMap = OrderedMap<int, int>;                           // pawn id to board position
using PawnHighlightMap = OrderedMap<int, std::vector<PawnIdentifier>>;  // move value to the pawns it can move
using MoveIndexMap = OrderedMap<int, int>;                              // move value to the index to send with it

// The next dice, known before they are thrown, by power-up; "0" is the plain throw.
using PowerupDice = OrderedMap<std::string, int>;              // of one die
using DoubleDice = OrderedMap<std::string, std::vector<int>>;  // of two, in the Parchís modes

// Of the running game; without one it counts as such.
bool IsParchisiMode();

// {"0":12,"1":-1}; keys that are no number are left out.
void ReadPawnPositions(const engine::Json& pawns, PawnPositionMap& to);

// {"5":[{"userIndex":0,"pawnId":1,"moveIndex":2}]}; the move index of the last pawn counts.
void ReadHighlights(const engine::Json& highlights, PawnHighlightMap& to, MoveIndexMap* moveIndexes);

// "PRM" and "CM": moved and captured pawns. The captures mark the moves that made them.
void ReadMovements(const engine::Json& data, std::vector<PawnProgressInfo>& progress,
                   std::vector<CaptureMetaInfo>& captures);

// "NDM" with its companion "TSP". Only the single dice are scrambled.
void ReadNextDice(const engine::Json& data, PowerupDice& single, DoubleDice& two);
// "RRV": the dice of a re-roll, as those of "0". What is no list, or too short, is reported.
void ReadReRollDice(const engine::Json& data, std::size_t fewest, DoubleDice& to);
// "DR", as 4, [4] or [4,2]. False if the game has two dice and these are not.
bool ReadDice(const engine::Json& data, int& single, std::array<int, 2>& two);

// "PW" and "PWM". A winner that came under the names of the fields stays when there is no "PWM".
void ReadWinner(const engine::Json& data, bool& hasPlayerWinInfo, WinMeta& winMeta);
