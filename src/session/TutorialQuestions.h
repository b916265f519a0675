#pragma once
// What the game asks of the tutorials, and tells them. They fill it in; until then none runs.

#include <functional>

#include "engine/Math.h"
#include "engine/Service.h"
#include "foundation/Enums.h"

struct TutorialQuestions : engine::System {
  // ---- The overlay on a Parchís board
  std::function<bool()> isParchisTutorialEnabled = [] { return false; };
  std::function<bool()> isParchisTutorialShowing = [] { return false; };
  std::function<bool()> isParchisTutorialGame = [] { return false; };  // the whole game is one
  std::function<bool()> isTutorialDue = [] { return false; };          // it can begin with this turn
  std::function<int()> state = [] { return 0; };
  std::function<void(int playerIndex)> startTutorial = [](int) {};
  std::function<void(int index, const char* from)> processTutorialFlow = [](int, auto) {};
  std::function<void(int playerIndex, engine::Vec3 place)> onChoiceShown = [](int, engine::Vec3) {};
  std::function<bool()> endTutorialWhenDue = [] { return false; };  // ends it in its last state, and tells whether
  std::function<bool()> isTutorialSwitchedOff = [] { return false; };

  // ---- The older one, of the other boards
  std::function<bool()> isClassicTutorialEnabled = [] { return false; };
  std::function<bool()> isClassicTutorialVisible = [] { return false; };
  std::function<bool()> isClassicTutorialCompleted = [] { return false; };
  std::function<bool()> isClassicTutorialStepOn = [] { return false; };  // it shows itself what can be moved
  std::function<void()> completeClassicStep = [] {};
  std::function<bool()> isPowerupTutorialDue = [] { return false; };

  // ---- Either
  std::function<bool()> isTutorialCompleted = [] { return false; };
  std::function<void(bool canEndState, bool reconnected, bool endingGame)> hideTutorial = [](bool, bool, bool) {};
  std::function<void(bool restart)> resetTutorial = [](bool) {};

  // ---- The scripted first game
  std::function<bool()> isScriptedTutorial = [] { return false; };  // this player gets it
  std::function<bool()> isFirstGameRunning = [] { return false; };
  std::function<bool()> isFirstBotRoom = [] { return false; };
  std::function<void(bool isFirstBotRoom)> setFirstBotRoom = [](bool) {};
  std::function<void()> nextScriptedStep = [] {};
  std::function<bool(int step)> isInTransitionToStep = [](int) { return false; };
  std::function<bool(bool afterRoll)> canAutoMoveInFirstGame = [](bool) { return true; };
  std::function<bool()> makesMove = [] { return false; };                  // the first pawn's, for the player
  std::function<bool()> highlightsOnlyOneHomePawn = [] { return false; };  // that with the id 1
  std::function<bool()> blocksTapsOnPawnsAndDice = [] { return false; };
  std::function<bool()> isBlackoutActive = [] { return false; };
  std::function<bool()> canShowHandPointer = [] { return true; };
  std::function<bool()> showsHandLate = [] { return false; };  // after a second
  std::function<bool()> tutorialHidesNotices = [] { return false; };
  std::function<void(bool isShown)> onGameMessage = [](bool) {};
  std::function<bool()> isSkipTutorialButtonEnabled = [] { return false; };
  std::function<void()> toggleBurgerMenuOfSkipLayer = [] {};

  // ---- Hints of the first games, each shown a few times
  std::function<bool(GameContextualFtueItems)> isHintPending = [](auto) { return false; };
  std::function<void(GameContextualFtueItems, int pawn, int otherPawn)> showBlockadeHint = [](auto, int, int) {};
  std::function<void(int die)> showExtraRollHintAfterMove = [](int) {};
  std::function<void()> showPendingExtraRollHint = [] {};
  std::function<void(int cell)> showSafeZoneHint = [](int) {};
  std::function<void(GameContextualFtueItems)> removeHint = [](auto) {};
  std::function<void()> resetHints = [] {};

  // ---- The bubbles beside the cells
  struct PawnHints {
    bool wereShown = false, wereRemoved = false;
    int rolls = 0, clicks = 0, step = 0;
  };
  std::function<PawnHints()> pawnHints = [] { return PawnHints(); };
  std::function<void()> incrementPawnClicks = [] {};
  std::function<void(int playerIndex, bool show, const char* reason)> showPawnHints = [](int, bool, auto) {};
  std::function<bool()> isHintSwitchDue = [] { return false; };  // they were seen, but not how to switch them off
};

inline TutorialQuestions& AskTutorials() { return engine::The<TutorialQuestions>(); }
