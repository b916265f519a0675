#pragma once
// The chests that the player has, the time that each takes to open, and those that wait to be shown with what was in
// them. A type of chest is the same in any case of its letters.

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "chests/Rewards.h"
#include "foundation/AbstractController.h"

class ChestSlotsUI;
struct ChestOpenResponse;
struct ChestUnlockResponse;
template <class T>
struct ResponsePayload;

// How much sooner a chest of that type opens for each ad.
struct ChestAdsReduction {
  std::string chestType;
  std::int64_t timerReductionPerAd = 0, timerMargin = 0;  // ms; with no more than the margin left there is no ad

  FIELDS(chestType, timerReductionPerAd, timerMargin)
};

// The steps that teach the first chest, and the first thing made of fragments.
enum class ChestFtueState {
  NONE,
  RESULT_SCREEN_FIRST_TIME,
  LOBBY_UNLOCK_FIRST_CHEST,
  CHEST_POPUP_LETS_START,
  CHEST_POPUP_CASH_GRAB,
  LOBBY_OPEN_FIRST_CHEST,
};
enum class ChestFragmentFtueState { NONE, INVENTORY_ALERT, FRAGMENT_COMPLETE_POPUP };

// The die whose fragments the starter chest grants; its picture comes with the app.
namespace FtueStarterChestGrantFragment {
inline constexpr const char* INVENTORY_IMAGE_NAME = "paraohinventoryimg";
inline constexpr const char* INVENTORY_NAME = "paraohdice";
}  // namespace FtueStarterChestGrantFragment

class ChestController : public AbstractController<ChestController> {
 public:
  // ---- The configuration, for the player's variant of it. What is asked for an unknown type is null.
  std::vector<Chest> ChestConfig;  // what chests of each type are like
  std::vector<::ChestAdsReduction> ChestAdsReduction;
  int ChestAdsWatchLimit = 0;  // ads a day
  int ChestExperimentVariant() const;
  const Chest* GetChestInfo(std::string_view chestType) const;
  Chest* GetChestInfo(Chest& chest) const;  // fills in what its type tells, and gives the same chest
  const ::ChestAdsReduction* GetChestAdsInfo(std::string_view chestType) const;

  // ---- What the player may do
  bool IsChestFeaturePresent() const;
  bool IsUserEligibleForAds() const;
  bool HasNotCrossedChestAdsLimit() const;
  bool HasNotReachedMargin(const Chest& chest) const;
  bool IsChestAvailableForAds(const Chest& chest) const { return GetChestAdsInfo(chest.chestType); }
  std::int64_t TimeToNextAd = 0;  // s since 1970

  // ---- Slots, "1" to "4"
  static constexpr const char* SLOTS[] = {"1", "2", "3", "4"};
  engine::Ref<::ChestSlotsUI> ChestSlotsUI;  // the lobby's row
  void AddToChestSlot(const std::string& slotIndex, const std::string& chestId, const std::string& chestType,
                      Chest chest = {});           // a won one
  std::string GetChestSlotStatusCode() const;      // "1010": there are chests in the first and the third one
  void UnlockChest(const std::string& slotIndex);  // its time begins
  void OpenChest(const std::string& slotIndex, int cashAmount = 0);  // for cash, or once its time is over
  engine::Event<> OnSlotsChanged;                                    // also after a request that has failed
  int getChestCountOfType(ChestStatus status) const;
  void DecreaseTimeLeft(const std::string& slotIndex);  // by one ad

  // ---- Granted chests, which are opened one after another
  void SetChestRewards(const std::vector<ChestReward>& chestRewards, bool initialize);  // in place of those that wait
  void TriggerChestRewardQueue();                                                       // shows the next one
  bool isChestQueue() const { return !chestRewardsQueue_.empty(); }

  // ---- Reminders of the device
  void PrepareChestUnlockLN() const;   // the time of one runs out
  void PrepareChestWaitingLN() const;  // one waits to be unlocked
  void DeleteChestUnlockLN() const;
  void DeleteChestWaitingLN() const;

  // ---- The first chest, and the first thing made of fragments. Each is taught once to a player.
  static constexpr const char* CHEST_FTUE = "chest_ftue";
  static constexpr const char* CHEST_FRAGMENT_FTUE = "chest_fragment_ftue";
  static constexpr const char* CHEST_EXCESS_FRAGMENT_FTUE = "chest_excess_fragment_ftue";
  static constexpr const char* CHEST_ADS_FTUE = "chest_ads_ftue";
  static bool IsTaught(const char* lesson);  // to this player, on this device
  static void SetTaught(const char* lesson);

  bool IsChestFTUEEnabled = true;
  bool IsFTUEOn() const { return isFTUEOn_; }
  bool IsFragmentFTUEOn() const { return isFragmentFTUEOn_; }
  bool IsTutorialOn() const { return isFTUEOn_ || isFragmentFTUEOn_; }  // either of them
  ChestFtueState GetFtueState() const { return currentState_; }
  ChestFragmentFtueState GetFragmentFtueState() const { return currentFragmentState_; }
  void OnWonChestShown(const std::string& chestType);  // on the result
  void StartFTUE();
  void EndFTUE();
  void MoveFTUEState(ChestFtueState state);
  void StartFragmentFTUE();
  void EndFragmentFTUE();
  void MoveFragmentFTUEState(ChestFragmentFtueState state);
  engine::Event<> OnTutorialChanged;
  int OverlaySortingOrder = -1;  // of the tutorial over the lobby, as long as that is shown

 protected:
  void Initialize() override;
  void OnQuit() override;

 private:
  void ReadConfig(const engine::Json& config);
  void OnUnlocked(const std::string& slotIndex, ResponsePayload<ChestUnlockResponse>& reply);
  void OnOpened(const std::string& slotIndex, const Chest& chest, int paid, ResponsePayload<ChestOpenResponse>& reply);

  std::deque<ChestReward> chestRewardsQueue_;
  std::string openingSlot_;  // until the server has answered
  bool isFTUEOn_ = false, isFragmentFTUEOn_ = false;
  ChestFtueState currentState_ = ChestFtueState::NONE;
  ChestFragmentFtueState currentFragmentState_ = ChestFragmentFtueState::NONE;
};
extern template void AbstractController<ChestController>::Make();
inline ChestController& Chests() { return ChestController::Instance(); }
