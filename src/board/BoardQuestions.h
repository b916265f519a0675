#pragma once
// What the board asks of the running game, the player and the features around it. The app fills in the answers as it
// starts; until then, and in tests, these defaults hold: there is no game.

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/Math.h"
#include "engine/Object.h"
#include "engine/Service.h"
#include "foundation/Constants.h"
#include "foundation/Enums.h"
#include "rules/CellIdentifier.h"
#include "rules/Table.h"
#include "session/CollectionEventModel.h"

class GamePlayer;
struct PawnProgressInfo;
namespace engine {
class Entity;
}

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

  // Turns
  std::function<int()> nextIndex = [] { return -1; };  // the next player on turn, as far as the latest roll told
  std::function<std::string()> roomId = [] { return std::string(); };
  struct DiceRoll {
    int index = -1;
    std::string powerUpId = "";
    bool isReRoll = false;
    bool isReRollActive = false;     // another roll was possible
    bool canRollDice = false;        // the dice are to tumble
    bool hasReRollTimedOut = false;  // the player has kept his throw
    bool simulateClientOnly = false;
  };
  std::function<void(const DiceRoll& request)> doDiceRoll = [](auto&) {};
  std::function<void(int playerIndex)> onPlayerTimerEnd = [](int) {};
  std::function<void()> sendAutoPlayOff = [] {};  // the player goes on himself
  std::function<void()> waitForAutoPlay = [] {};  // the server is about to play for him
  std::function<void()> onAutoMoveOver = [] {};   // a move made for the player has been shown
  std::function<bool()> shouldShowPawnHighlight = [] { return true; };
  std::function<std::int64_t()> timeLeft = [] { return 0; };  // milliseconds of a rush game

  // Moves and captures
  std::function<void(bool shift)> setPawnPositionShift = [](bool) {};  // for doPawnPositionShiftForStack
  std::function<int(int playerIndex)> teamMate = [](int) { return -1; };
  std::function<bool()> isInAutoMoveCheck = [] { return false; };  // the session may move a pawn by itself
  std::function<bool()> isAutoMoved = [] { return false; };        // and has done so
  std::function<std::vector<int>()> finishedPlayers = [] { return std::vector<int>(); };  // as the game's end told
  std::function<std::int64_t()> pawnXp = [] { return 0; };                                // experience for a capture
  // Gives the local player experience, and tells what he has now.
  std::function<std::int64_t(std::int64_t xp)> earnXp = [](std::int64_t xp) { return xp; };
  std::function<void(const std::vector<PawnProgressInfo>& moves)> collect = [](auto&) {};  // what lay on their cells
  struct MoveEffects {  // as the server has switched them for this player
    bool blockade = true, safeCell = true, homeLane = true, leavingBase = true;
    bool capture = false;  // a blast, and the pawn comes back in its base; else it walks there
  };
  std::function<MoveEffects()> moveEffects = [] { return MoveEffects(); };

  // What else goes on in the game
  std::function<bool()> isGameOver = [] { return false; };
  std::function<bool()> isReconnecting = [] { return false; };
  std::function<bool()> isRewardShown = [] { return false; };  // one that the player has earned in this game
  std::function<std::map<int, std::int64_t>()> winRewards = [] { return std::map<int, std::int64_t>(); };  // by rank
  std::function<void()> quitGame = [] {};        // to the lobby, as the player wants
  std::function<void()> flushTelemetry = [] {};  // before that
  struct LeaveTexts {
    std::string body, primary, secondary;  // tokens
  };
  std::function<LeaveTexts(int variant)> leaveTexts = [](int) { return LeaveTexts(); };  // for who wants to leave

  // Chat and gifts
  std::function<bool()> openChat = [] { return false; };  // false when there is none
  std::function<engine::Ref<engine::Entity>()> chatPopup = [] { return nullptr; };
  struct ChatMessage {
    std::string text, userName;
    int source = 0, playerIndex = -1;
  };
  std::function<void(const ChatMessage& message)> addChatMessage = [](auto&) {};
  std::function<void(bool shown)> showEmojis = [](bool) {};  // to choose from
  std::function<void()> arrangeEmojis = [] {};
  std::function<void(int playerIndex)> showGifts = [](int) {};  // for that player

  // Power-ups and the store
  std::function<void(const std::string& currency)> openStore = [](auto&) {};
  std::function<void(std::int64_t price)> showInsufficientCash = [](auto) {};  // for another roll
  std::function<bool()> isReRollEnabled = [] { return false; };
  std::function<bool()> canShowPowerupHighlight = [] { return false; };
  std::function<std::string()> selectedPowerUp = [] { return std::string(); };  // its id

  // Seats. The local player's is 0, whatever his index.
  std::function<int()> myIndex = [] { return -1; };
  std::function<std::string()> myPid = [] { return std::string(); };
  std::function<int()> indexShift = [] { return 0; };
  std::function<engine::Color()> chosenColor = [] { return Constants::kRed; };

  // The local player
  std::function<GamePlayer*()> me = [] { return nullptr; };  // his record, where steps pay at once
  std::function<bool(const std::string& diceId)> hasDiceSound = [](auto&) { return false; };  // for the whole roll
  std::function<bool()> isChatBlocked = [] { return false; };
  std::function<bool()> hasPlayedBefore = [] { return true; };
  std::function<int()> league = [] { return 0; };
  std::function<bool(const GamePlayer& player)> hasNameInGold = [](auto&) { return false; };
  std::function<int()> level = [] { return 0; };
  std::function<int()> gamesPlayed = [] { return 0; };
  std::function<int()> gamesPlayedParcheesi = [] { return 0; };

  // Choosing a move
  std::function<Table()> table = [] {  // the board and its players, for the checks of moves
    static const BoardGeometry none;
    return Table{none};
  };
  struct PawnMove {
    int playerIndex = -1, pawnId = -1;
    int diceValue = 0;         // 0 with one die
    bool isComposite = false;  // the second part of a move with both dice
  };
  std::function<void(const PawnMove& move)> onPawnClicked = [](auto&) {};
  std::function<void(int playerIndex, int pawnId)> showToolTipForClickOnPawn = [](int, int) {};  // why it can't move
  std::function<bool()> mayPlayAhead = [] { return true; };  // false while a prediction waits for the server
  // With `onlyCheckEligibility` whether the player could have them, whatever he has switched off.
  std::function<bool(bool onlyCheckEligibility)> isPawnScreenHintsEnabled = [](bool) { return false; };
  std::function<bool(bool onlyCheckEligibility)> isRestingScreenHintsEnabled = [](bool) { return false; };
  std::function<bool()> hasDiceReRollTimerExpired = [] { return false; };
  std::function<void()> onHintsShown = [] {};  // the player looks at what a pawn reaches
  std::function<void(int playerIndex, int pawnId)> setCompositeMovePawn = [](int, int) {};  // goes on after its answer
  std::function<void()> setAutoMoved = [] {};                         // a move is made for the player
  std::function<void()> endAutoMoveCheck = [] {};                     // whether one is to be made is decided
  std::function<void(bool isOn)> setAutoBotOfPowerUps = [](bool) {};  // the server plays for the local player
  // By value of the die, the cells where the local player's pawns would come; those marked for it on the board.
  std::function<std::map<int, std::vector<CellIdentifier>>()> powerupHelp = [] {
    return std::map<int, std::vector<CellIdentifier>>();
  };
  std::function<void(const CellIdentifier& cell)> markCell = [](auto&) {};
  std::function<std::vector<CellIdentifier>()> takeMarkedCells = [] { return std::vector<CellIdentifier>(); };
  std::function<void()> resetPowerUpSelection = [] {};  // and hides what he chooses from

  // What lies on the cells for the running collection event
  std::function<CollectionEventModel()> collection = [] { return CollectionEventModel(); };
  std::function<std::string()> collectionIcon = [] { return std::string(); };  // a sprite's name, once it is there

  // Over the board: a token while it waits for players or the start; empty hides it.
  std::function<void(const std::string& message, bool showStartingSoon)> showGameMessage = [](auto&, bool) {};

  // Notices
  std::function<void()> onGameSceneStarted = [] {};  // for ads and downloads
};

inline BoardQuestions& AskGame() { return engine::The<BoardQuestions>(); }

// Of the running game; null for an empty seat.
const GamePlayer* PlayerAt(int playerIndex);
const GamePlayer* PlayerOf(const std::string& pid);
bool IsSafeLocation(int cellIndex);

// Where a player is drawn: 0 to 3, -1 for none.
int SeatOf(int playerIndex);
// Of a seat, or with `isPlayerIndex` of a player, whose -1 is the local player's own choice.
engine::Color ColorOf(int index, bool isPlayerIndex);
// Several players on one device, who sit around it.
bool IsPassAndPlay();
