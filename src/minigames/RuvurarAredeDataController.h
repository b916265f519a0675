#pragma once
// The scratch cards: how far the player is, and what he has won and not yet collected.

#include <optional>

#include "foundation/AbstractController.h"
#include "minigames/ScratchCardRecords.h"

struct RuvurarAredeRewardsCollectionDto;
struct RuvurarAredeUnlockedRewardsDto;

class RuvurarAredeDataController : public AbstractController<RuvurarAredeDataController> {
 public:
  static constexpr const char* IAP_PACK = "com.quillorn.pawnmere.scratch_mania_1";  // a run for real money

  bool IsEligible() const;
  bool CanPlayRuvurarAredeNow() const { return TimeLeftForFreePlay() == 0; }
  bool CanShowFtue() const { return IsEligible() && CanPlayRuvurarAredeNow(); }
  std::int64_t TimeLeftForFreePlay() const;  // ms

  // ---- The run
  const RuvurarAredeUserDataDto& Run() const { return run_; }
  bool HasBegun() const { return !run_.allRewardsTillNow.empty() || wasLastCardBomb_; }
  // Then he pays, or loses what he has won. The device remembers it: after a new start the server doesn't tell it.
  bool WasLastCardBomb() const { return wasLastCardBomb_; }
  void SetWasLastCardBomb(bool isBomb);
  bool IsAnyCardUnknown = false;  // one may lie open whose answer was lost; with a bomb, collecting would lose all

  // ---- Jackpot levels, without a bomb; -1 for the present level, and for none
  bool IsJackpotLevel(int level = -1) const;
  int GetNextJackpotLevel(int level = -1) const;
  bool CheckIfAnyMoreJackpotLevelsAvailable() const;  // two at least

  // ---- What the server tells
  void SetUpRuvurarAredeUserData(const std::optional<RuvurarAredeUserDataDto>& data);
  void UpdateRuvurarAredeUserDataAfterCardIsUnlocked(const RuvurarAredeUnlockedRewardsDto& card);
  void EndRun(const RuvurarAredeRewardsCollectionDto& end);
  void TakeBoughtRun(std::int64_t nextPlayableTimeStamp);
  engine::Event<> OnRunBought;

  void FetchRuvurarAredePack() const;  // makes it known to the purchase service

 private:
  std::string LevelAndPot() const;

  RuvurarAredeUserDataDto run_{.currentLevel = 1};
  bool wasLastCardBomb_ = false;
};
extern template void AbstractController<RuvurarAredeDataController>::Make();
inline RuvurarAredeDataController& ScratchCards() { return RuvurarAredeDataController::Instance(); }
