#pragma once
// What steps find in the game scene. It owns nothing.

#include "engine/Component.h"
#include "engine/Template.h"

class Board;
class ChestFtue;
class DiceSelectionScreen;
class GameFtueUi;
class InGameHudComponent;
class PawnManager;
class PowerUpControllerNew;
class PreGameStartLayer2v2;
class Timer;

class ComponentHolder : public engine::Component {
 public:
  engine::Ref<Board> boardComponent;
  engine::Ref<::PawnManager> PawnManager;
  engine::Ref<::InGameHudComponent> InGameHudComponent;
  engine::Ref<engine::Entity> WorldCanvas;  // of the board's space
  engine::Ref<engine::Entity> NoNetworkIcon;
  engine::Ref<engine::Entity> AchievementNotif;
  engine::Ref<::Timer> Timer;  // of a rush game
  engine::Ref<::PreGameStartLayer2v2> PreGameStartLayer2v2;
  engine::Ref<PowerUpControllerNew> powerUpControllerNew;

  const engine::Ref<Board>& GetBoard() const { return boardComponent; }
  engine::Ref<engine::Entity> GetCoinsObject() const;  // a new coin to fly

  // ---- Tutorials. Each view is made at its first use, so that other games pay nothing.
  engine::Ref<::GameFtueUi> GetGameFtueUi();
  engine::Ref<::DiceSelectionScreen> GetDiceSelectionScreen();
  engine::Ref<::ChestFtue> GetChestFtue();
  engine::Ref<::GameFtueUi> gameFtueUi;  // none before
  void ResumeRewards();                  // after the steps that were to show them were dropped

 private:
  engine::Template CoinObject;
  engine::Template GameFtueUi, DiceSelectionScreen, ChestFtue;
  engine::Ref<::DiceSelectionScreen> diceSelectionScreen_;
  engine::Ref<::ChestFtue> chestFtue_;

  FIELDS(boardComponent, PawnManager, InGameHudComponent, WorldCanvas, NoNetworkIcon, AchievementNotif, Timer,
         PreGameStartLayer2v2, powerUpControllerNew, CoinObject, GameFtueUi, DiceSelectionScreen, ChestFtue)
};
