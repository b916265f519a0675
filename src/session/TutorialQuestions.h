#pragma once
// What the game asks of the tutorials, and tells them. They fill it in; until then none runs, and all are over.

#include <functional>

#include "engine/Math.h"
#include "engine/Service.h"
#include "foundation/Enums.h"
#include "foundation/Question.h"

struct TutorialQuestions : QuestionSheet {
  // ---- The overlay on a Parchís board
  Question<bool()> isParchisTutorialEnabled{"isParchisTutorialEnabled"};
  Question<bool()> isParchisTutorialShowing{"isParchisTutorialShowing"};
  Question<bool()> isParchisTutorialGame{"isParchisTutorialGame"};  // the whole game is one
  Question<bool()> isTutorialDue{"isTutorialDue"};                  // it can begin with this turn
  Question<int()> state{"state"};
  Question<void(int playerIndex)> startTutorial{"startTutorial"};
  Question<void(int index, const char* from)> processTutorialFlow{"processTutorialFlow"};
  Question<void(int playerIndex, engine::Vec3 place)> onChoiceShown{"onChoiceShown"};
  Question<bool()> endTutorialWhenDue{"endTutorialWhenDue"};  // ends it in its last state, and tells whether
  Question<bool()> isTutorialSwitchedOff{"isTutorialSwitchedOff"};

  // ---- The older one, of the other boards
  Question<bool()> isClassicTutorialEnabled{"isClassicTutorialEnabled"};
  Question<bool()> isClassicTutorialVisible{"isClassicTutorialVisible"};
  Question<bool()> isClassicTutorialCompleted{"isClassicTutorialCompleted", true};
  Question<bool()> isClassicTutorialStepOn{"isClassicTutorialStepOn"};  // it shows itself what can be moved
  Question<void()> completeClassicStep{"completeClassicStep"};
  Question<bool()> isPowerupTutorialDue{"isPowerupTutorialDue"};

  // ---- Either
  Question<bool()> isTutorialCompleted{"isTutorialCompleted", true};
  Question<void(bool canEndState, bool reconnected, bool endingGame)> hideTutorial{"hideTutorial"};
  Question<void(bool restart)> resetTutorial{"resetTutorial"};

  // ---- The scripted first game
  Question<bool()> isScriptedTutorial{"isScriptedTutorial"};  // this player gets it
  Question<bool()> isFirstGameRunning{"isFirstGameRunning"};
  Question<bool()> isFirstBotRoom{"isFirstBotRoom"};
  Question<void(bool isFirstBotRoom)> setFirstBotRoom{"setFirstBotRoom"};
  Question<void()> nextScriptedStep{"nextScriptedStep"};
  Question<bool(int step)> isInTransitionToStep{"isInTransitionToStep"};
  Question<bool(bool afterRoll)> canAutoMoveInFirstGame{"canAutoMoveInFirstGame", true};
  Question<bool()> makesMove{"makesMove"};                                  // the first pawn's, for the player
  Question<bool()> highlightsOnlyOneHomePawn{"highlightsOnlyOneHomePawn"};  // that with the id 1
  Question<bool()> blocksTapsOnPawnsAndDice{"blocksTapsOnPawnsAndDice"};
  Question<bool()> isBlackoutActive{"isBlackoutActive"};
  Question<bool()> canShowHandPointer{"canShowHandPointer", true};
  Question<bool()> showsHandLate{"showsHandLate"};  // after a second
  Question<bool()> tutorialHidesNotices{"tutorialHidesNotices"};
  Question<void(bool isShown)> onGameMessage{"onGameMessage"};
  Question<bool()> isSkipTutorialButtonEnabled{"isSkipTutorialButtonEnabled"};
  Question<void()> toggleBurgerMenuOfSkipLayer{"toggleBurgerMenuOfSkipLayer"};

  // ---- Hints of the first games, each shown a few times
  Question<bool(GameContextualFtueItems)> isHintPending{"isHintPending"};
  Question<void(GameContextualFtueItems, int pawn, int otherPawn)> showBlockadeHint{"showBlockadeHint"};
  Question<void(int die)> showExtraRollHintAfterMove{"showExtraRollHintAfterMove"};
  Question<void()> showPendingExtraRollHint{"showPendingExtraRollHint"};
  Question<void(int cell)> showSafeZoneHint{"showSafeZoneHint"};
  Question<void(GameContextualFtueItems)> removeHint{"removeHint"};
  Question<void()> resetHints{"resetHints"};

  // ---- The bubbles beside the cells
  struct PawnHints {
    bool wereShown = false, wereRemoved = false;
    int rolls = 0, clicks = 0, step = 0;
  };
  Question<PawnHints()> pawnHints{"pawnHints"};
  Question<void()> incrementPawnClicks{"incrementPawnClicks"};
  Question<void(int playerIndex, bool show, const char* reason)> showPawnHints{"showPawnHints"};
  Question<bool()> isHintSwitchDue{"isHintSwitchDue"};  // they were seen, but not how to switch them off
};

inline TutorialQuestions& AskTutorials() { return engine::The<TutorialQuestions>(); }
