#pragma once

// Which small celebrations of the game the server has switched on.
struct MicroWinKillSwitchConfig {
  bool isHomeLaneAnimationActive = true;
  bool isKillAnimationActive = false;  // a blast, and the pawn comes back in its base; else it walks there
  bool isTokenOutOfNestAnimationActive = true;
  bool isBlockadeAnimationActive = true;
  bool isSafeSpaceAnimationActive = true;
};
