// Popups of the store and of chests.

#include "actions/ActionController.h"
#include "app/Preview.h"
#include "chests/ChestController.h"
#include "chests/ChestRewardPopup.h"
#include "chests/ChestSteps.h"
#include "chests/InventoryController.h"
#include "chests/InventorySteps.h"
#include "engine/Tween.h"
#include "foundation/Constants.h"
#include "lobby/PopupController.h"
#include "store/SequentialGrantLayer.h"
#include "store/StoreSteps.h"

namespace {

void OpenChest(const char* type) {
  Run(ActionOpenChestReward::Create(
      {.Chest = {.chestType = type},
       .Rewards = {.coins = 500,
                   .cash = 12,
                   .extraRewards = {{.xp = 40}},
                   .fragments = {{"dice", {{"11", 6}, {"13", 3}}}, {"frame", {{"5", 30}}}}}}));
}

// With so many taps, as fast as they can be.
void OpenChestAndTap(int taps) {
  OpenChest(CHEST_TYPE::GOLD_CHEST);
  const auto popup = PopupController::Instance().GetPopup<ChestRewardPopup>(POPUPS.CHEST_REWARD_POPUP);
  for (int i = 0; i < taps; ++i)
    engine::DelayedCall(1.6f + 0.1f * static_cast<float>(i), popup.Get(), [popup] { popup->OnClickCollect(); });
}

void TeachFragments() {
  InventoryController::Instance().FirstCompleteFragmentName = "dice_pack_13_fragment";
  ChestController::Instance().IsChestFTUEEnabled = true;
  ChestController::Instance().MoveFragmentFTUEState(ChestFragmentFtueState::INVENTORY_ALERT);
  Run(ActionShowInventoryPopup::Create(InventoryCardType::DICE));
}

const Example kAll[] = {
    {"ChestAndCollectionRewardsPopup", [] { OpenChest(CHEST_TYPE::GOLD_CHEST); }},
    {"ChestAndCollectionRewardsPopup-coins", [] { OpenChestAndTap(1); }},
    {"ChestAndCollectionRewardsPopup-dice", [] { OpenChestAndTap(4); }},
    {"ChestAndCollectionRewardsPopup-frame", [] { OpenChestAndTap(6); }},
    {"ChestAndCollectionRewardsPopup-summary", [] { OpenChestAndTap(7); }},
    {"ChestAndCollectionRewardsPopup-unlocked", [] { OpenChestAndTap(11); }},
    {"ChestPopup", [] { Run(ActionShowChestPopup::Create("3")); }},
    {"ChestPopup-unlocking", [] { Run(ActionShowChestPopup::Create("2")); }},
    {"GenericImagePopUp-dice", [] { Run(ActionShowCongratulations::Create(InventoryCardType::DICE, "1")); }},
    {"GenericImagePopUp-emojis",
     [] { Run(ActionShowCongratulations::Create(InventoryCardType::EMOJIPACK, "emoji_pack_4")); }},
    {"InventoryPopup", [] { Run(ActionShowInventoryPopup::Create(InventoryCardType::DICE)); }},
    {"InventoryPopup-frames", [] { Run(ActionShowInventoryPopup::Create(InventoryCardType::FRAME)); }},
    {"InventoryPopup-emojis", [] { Run(ActionShowInventoryPopup::Create(InventoryCardType::EMOJIPACK)); }},
    {"InventoryPopup-fragments", TeachFragments},
    {"InventoryPopup-boards", [] { Run(ActionShowInventoryPopup::Create(InventoryCardType::BOARD)); }},
    {"SequentialGrantPopup",
     [] {
       Run(ActionShowSequentialGrant::Create(
           {.money = {25'000, 200, 40}, .items = {{"dice", {"17"}}}, .fragments = {{"frame", {{"5", 12}}}}}));
     }},
    {"SequentialGrantPopup-fragments",
     [] {
       Run(ActionShowSequentialGrant::Create({.fragments = {{"dice", {{"11", 12}}}}}));
     }},
    {"StoreRewardPopup",
     [] { Run(ActionShowStoreRewardPopup::Create("starter_1", "dice", "17", 200, 25'000, "none", true)); }},
    {"StoreRewardPopup-coins", [] { Run(ActionShowStoreRewardPopup::Create("coins_1", "", "", 0, 250'000)); }},
    {"InsufficientFundsPopup", [] { Run(ActionShowInsufficientFundsPopup::Create(CURRENCY_TYPE::CASH, 90)); }},
    {"NewInsufficientFundsPopup",
     [] { Run(ActionShowInsufficientFundsPopup::Create(CURRENCY_TYPE::COINS, 2'500, true)); }},
    {"PaymentFeedbackPopup", [] { Run(ActionShowPaymentValidatePopup::Create(2, "", 500, 0, "")); }},
    {"PaymentFeedbackPopup-waiting", [] { Run(ActionShowPaymentValidatePopup::Create(2, "coins", 0, 0, "$4.99")); }},
};

}  // namespace
