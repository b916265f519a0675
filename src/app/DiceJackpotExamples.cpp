// The jackpot at each of its moments.

#include "actions/ActionController.h"
#include "app/Preview.h"
#include "engine/Entity.h"
#include "foundation/DaruCache.h"
#include "lobby/PopupController.h"
#include "lobby/PopupSteps.h"
#include "minigames/DiceJackpotController.h"
#include "minigames/DiceJackpotPopup.h"
#include "player/Receipts.h"

namespace {

void Open(bool paysCash) {
  DaruCache::SetIsJackpotFirstTimeCash(true);
  DiceJackpotController::Instance().isJackpotCashTurn = paysCash;
  Run(ActionShowPopup::Create(POPUPS.DICE_JACKPOT_POPUP));
}

void Roll(int first, int second) {
  Open(false);
  DiceJackpotPopup& popup = *PopupController::Instance().GetPopup(POPUPS.DICE_JACKPOT_POPUP)->Get<DiceJackpotPopup>();
  popup.OnCardClick(2);
  popup.OnDiceRollClick();
  if (first == 0) return;
  DiceJackpotResponse rolled;
  rolled.rollVal = {first, second};
  rolled.won = first + second == 7;
  rolled.winAmount = 1500;
  DiceJackpotController::Instance().UpdateLastBetAmount(first + second, rolled.won);
  DiceJackpotController::Instance().OnRolled.Raise(&rolled);
}

const Example kAll[] = {
    {"DiceJackpotPopup", [] { Open(false); }, 1},        {"DiceJackpotPopup-cash", [] { Open(true); }, 1},
    {"DiceJackpotPopup-rolling", [] { Roll(0, 0); }, 1}, {"DiceJackpotPopup-won", [] { Roll(3, 4); }, 1},
    {"DiceJackpotPopup-lost", [] { Roll(6, 5); }, 1},
};

}  // namespace
