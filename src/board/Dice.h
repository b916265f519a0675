#pragma once
// A die at a seat. It tumbles while a throw is in flight, lands on the value once that is known, and turns the tap of
// the player on turn into a roll.

#include <array>
#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Touch.h"

class BurgerMenu;
class ComponentHolder;
class DiceSkin;
class PlayerComponent;
namespace engine {
class Graphic;
}

enum class DiceOverlayState {
  DISABLED,
  DARK_MID,   // it lies there after a roll
  DARK_HIGH,  // its value is used, or the throw is wasted
};

class Dice : public engine::Component, public engine::Pressable {
 public:
  using Listener = engine::Callback<>;

  // ---- The throw

  void TryRolling();                                      // until a value is set
  void AddOnDiceRollCompleteListener(Listener listener);  // for the next end of a roll
  void Reset(bool canReset);                              // ends the throw; with `canReset` the next tap is not allowed
  int DiceValue() const { return diceVal_; }              // -1 until it is known, 0 for none
  void SetDiceValue(int value) { diceVal_ = value; }
  bool RolledDouble() const { return rolledDouble_; }
  void SetRolledDouble(bool value) { rolledDouble_ = value; }
  bool CheckToStopRoll() const { return diceVal_ != -1; }
  bool IsRolling() const { return isRolling_; }
  float Speed() const { return DiceSpeed; }  // seconds; a whole roll takes less than three of them

  // ---- What it shows

  void ShowDiceValue(int value);
  void ShowDiceLogo(bool isVisible);
  void SetDiceOverlay(DiceOverlayState state);
  bool IsOverlayEnabledHigh() const { return m_diceOverlayState == DiceOverlayState::DARK_HIGH; }
  void MoveDiceUp();
  void MoveDiceDown();
  void ResetDiceSize();
  void PowerUpTextsAnim();
  const std::string& DiceId() const { return diceId_; }  // of its skin
  void SetDiceId(const std::string& id) { diceId_ = id; }
  bool playNormalSfx() const;  // the skin has a sound of its own for the whole roll

  // ---- Taps

  void EnableRoll();  // if it is this player's turn to roll
  void DisableRoll() { m_roll_enabled = false; }
  bool IsRollEnabled() const { return m_roll_enabled; }
  void RollDice() { tap_ = Start(OnTap()); }  // as a tap does
  void OnAutoBotChange(bool autoBotOn) { autoBotOn_ = autoBotOn; }
  void OnRelease(const engine::Touch& touch) override;
  std::string PowerId = "0";  // goes with the next roll; "0" for none

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnStart() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  enum class Phase { Rest, Rising, Settling, Settled };

  engine::Routine Roll();
  engine::Routine Rotate(float time);  // one burst of the tumble
  engine::Routine OnTap();
  void ShowOverlay();
  void Land(float time);
  void OnDRAReceived();
  void RememberPlace();
  void TellRollComplete();
  bool IsTapBlocked() const;

  engine::Ref<engine::Entity> Body;  // what turns
  engine::Ref<engine::Entity> DiceLogo;
  engine::Ref<engine::Graphic> Overlay;
  float DiceZMove = 10, DiceYmove = 10;  // how far it rises, in the world
  float DiceSpeed = 0.35f;               // seconds of the rise, of the settling and of a burst

  int diceVal_ = 0;
  bool isRolling_ = false, rolledDouble_ = false;
  bool canRollAgain = false;  // the next tap waits for another turn
  bool isPowerUpAnim = false, autoBotOn_ = false, m_roll_enabled = false;
  Phase diceState_ = Phase::Rest;
  DiceOverlayState m_diceOverlayState = DiceOverlayState::DARK_MID;
  engine::Vec3 spin_{1, 0, 0};  // the axis of the tumble
  engine::Vec3 diceInitialSize_, diceInitialPos_;
  std::string diceId_;
  std::vector<Listener> onDiceRollComplete_;
  engine::RoutineHandle roll_, tap_;
  engine::Ref<PlayerComponent> playerComponent;
  engine::Ref<ComponentHolder> m_componentHolder;

  FIELDS(Body, DiceLogo, Overlay, DiceZMove, DiceYmove, DiceSpeed)
};
