#pragma once
// What the board asks of the running game, the player and the features around it. The app fills in the answers as it
// starts; until then, and in tests, these defaults hold: no game, and no tutorial.

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/Math.h"
#include "engine/Service.h"
#include "foundation/Constants.h"
#include "foundation/Enums.h"
#include "session/CollectionEventModel.h"

class GamePlayer;

struct BoardQuestions : engine::System {
  // The running game. Its rule type is that of foundation/Questions.h.
  std::function<bool()> hasGame = [] { return false; };
  std::function<GameType()> gameType = [] { return GameType::NONE; };
  std::function<RoomState()> roomState = [] { return RoomState::INACTIVE; };
  std::function<bool()> isOffline = [] { return false; };
  std::function<bool()> isComputerMode = [] { return false; };  // offline, against the computer
  std::function<bool()> isOfflineLoad = [] { return false; };   // the app has started without the server
  std::function<std::string()> instanceId = [] { return std::string(); };
  std::function<bool()> isTeamGame = [] { return false; };                       // also at a private table
  std::function<std::string()> boardId = [] { return std::string("default"); };  // the theme of its table
  std::function<std::vector<int>()> safeLocations = [] { return std::vector<int>(); };
  std::function<std::vector<const GamePlayer*>()> seatedPlayers = [] { return std::vector<const GamePlayer*>(); };
  std::function<bool(const std::string& teamId, const std::string& pid)> isInTeam = [](auto&, auto&) { return false; };
  std::function<int()> currentIndex = [] { return -1; };  // the player on turn
  // Pawns that share a cell change places, not only size; off while a capturing one slides over the cells.
  std::function<bool()> doPawnPositionShiftForStack = [] { return true; };
  std::function<std::int64_t()> turnTimer = [] { return 0; };  // milliseconds of a turn
  // The name of a team; none for an unknown one.
  std::function<std::optional<std::string>(const std::string& teamId)> teamName = [](auto&) { return std::nullopt; };
  std::function<bool()> hasJustEndedWithLeave = [] { return false; };
  struct PrivateTable {
    std::string key;
    bool amIHost = false;
    std::int64_t bet = 0;
  };
  std::function<PrivateTable()> privateTable = [] { return PrivateTable(); };
  std::function<bool()> hasVideoChat = [] { return false; };
  std::function<void(bool goToLobby)> leaveGame = [](bool) {};       // by force
  std::function<bool()> isAchievementShown = [] { return false; };   // the dialogue about a finished one
  std::function<void(const char* step)> trackRematch = [](auto) {};  // measures how long a rematch takes to begin
  std::function<void(bool replace)> replaceWithBot = [](bool) {};    // the partner who left; else the game ends
  std::function<int()> autoPlayShownCount = [] { return 0; };
  std::function<void()> incrementAutoPlayShownCount = [] {};
  std::function<void()> onAutoMoveNotice = [] {};  // shown in this turn

  // Seats. The local player's is 0, whatever his index.
  std::function<int()> myIndex = [] { return -1; };
  std::function<std::string()> myPid = [] { return std::string(); };
  std::function<int()> indexShift = [] { return 0; };
  std::function<engine::Color()> chosenColor = [] { return Constants::kRed; };

  // The local player
  std::function<int()> league = [] { return 0; };
  std::function<bool(const GamePlayer& player)> hasNameInGold = [](auto&) { return false; };
  std::function<int()> level = [] { return 0; };
  std::function<int()> gamesPlayed = [] { return 0; };
  std::function<int()> gamesPlayedParcheesi = [] { return 0; };

  // What lies on the cells for the running collection event
  std::function<CollectionEventModel()> collection = [] { return CollectionEventModel(); };
  std::function<std::string()> collectionIcon = [] { return std::string(); };  // a sprite's name, once it is there

  // Tutorials: the scripted first game, and the overlay on a Parchís board
  std::function<bool()> isPowerupTutorialDue = [] { return false; };
  std::function<bool()> isScriptedTutorial = [] { return false; };  // this player gets the scripted one
  std::function<bool()> showsScriptedTutorial = [] { return false; };
  std::function<bool()> isFirstBotRoom = [] { return false; };
  std::function<bool()> tutorialHidesNotices = [] { return false; };
  std::function<bool()> isTutorialCompleted = [] { return false; };  // one of the two
  std::function<bool()> isSkipTutorialButtonEnabled = [] { return false; };
  std::function<void(bool isShown)> onGameMessage = [](bool) {};
  std::function<void(bool restart)> resetTutorial = [](bool) {};
  std::function<void()> toggleBurgerMenuOfSkipLayer = [] {};
  std::function<bool(int step)> isInTransitionToStep = [](int) { return false; };

  // Over the board: a token while it waits for players or the start; empty hides it.
  std::function<void(const std::string& message, bool showStartingSoon)> showGameMessage = [](auto&, bool) {};

  // Notices
  std::function<void()> onGameSceneCreated = [] {};  // for the funnel of the first launch
  std::function<void()> onGameSceneStarted = [] {};  // for ads and downloads
};

inline BoardQuestions& AskGame() { return engine::The<BoardQuestions>(); }

// Of the running game; null for an empty seat.
const GamePlayer* PlayerAt(int playerIndex);
const GamePlayer* PlayerOf(const std::string& pid);

// Where a player is drawn: 0 to 3, -1 for none.
int SeatOf(int playerIndex);
// Of a seat, or with `isPlayerIndex` of a player, whose -1 is the local player's own choice.
engine::Color ColorOf(int index, bool isPlayerIndex);
// Several players on one device, who sit around it.
bool IsPassAndPlay();
