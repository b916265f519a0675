#pragma once
// Steps for pawns that are captured, and go back to their bases.

#include <map>
#include <vector>

#include "actions/IAction.h"
#include "engine/Math.h"
#include "protocol/PawnMovementInfo.h"

class Pawn;
namespace engine {
class Template;
}

// A captured pawn on its way back.
struct PawnMoveInfo {
  int UserIndex = -1, PawnIndex = -1;
  int FinalCellIndex = -1;
  std::vector<int> Path;     // from where it was captured
  float Duration = 0;        // seconds for each cell
  int CurrentPathIndex = 0;  // the cell that it goes to
};

// All that follows a capture: the mark, the killer's experience, the way back, and perhaps the next turn.
namespace ActionKillAction {
ActionPtr Create(int killerIndex, std::vector<CaptureMetaInfo> captures, std::vector<ActionPtr> gameEndActions,
                 bool canShowXP, bool isQueueable, bool canSetPlayer);
}

// Only pawns that another one has captured may vanish and come back in their bases. Whether the layout of the bases is
// queued.
namespace ActionTakePawnToBase {
ActionPtr Create(std::vector<PawnMoveInfo> pawns, bool isCapturedByPawn, bool isQueueable);
}

// ---- Marks where a pawn is captured

namespace ActionPlaySkullAnimation {
ActionPtr Create(int userIndex, int pawnIndex, int killerIndex, const engine::Vec3& position, bool waitToComplete);
}
namespace ActionKillWithBlast {
ActionPtr Create(int userIndex, int pawnIndex, int killerIndex, const engine::Vec3& position);
}
namespace ActionPlayStruckByLightening {
ActionPtr Create(int userIndex, int pawnIndex, int killerIndex, const engine::Vec3& position, int cellIndex);
}
// On the boards where time counts: a sword flies to the killer's base.
namespace ActionPlaySwordAnimation {
ActionPtr Create(int killerIndex, const engine::Vec3& from);
}

// For the pawns that have captured, by id with their seats. Shows nothing yet.
namespace ActionShowKillerAnimOnPawn {
ActionPtr Create(const std::map<int, int>& killerPawns);
}

// A hidden pawn comes back after a second.
namespace ActionPawnRespawn {
ActionPtr Create(const engine::Vec3& position, const engine::Ref<Pawn>& pawn, const engine::Template& effect);
}
