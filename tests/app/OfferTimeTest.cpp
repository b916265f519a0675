// What is sold, given or played for has an end, and most of it comes again. Whoever has it open then sees the same as
// after another login, and pays for nothing that is over. Whatever else ends needs one more line in a table.

#include <gmock/gmock.h>

#include <regex>

#include "app/AppStage.h"
#include "chests/ChestController.h"
#include "chests/ChestSteps.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "foundation/Clock.h"
#include "foundation/Constants.h"
#include "inventory/InventoryController.h"
#include "inventory/InventorySteps.h"
#include "minigames/HatTrickController.h"
#include "minigames/RuvurarAredeDataController.h"
#include "player/UserController.h"
#include "popups/PopupComponent.h"
#include "popups/PopupController.h"
#include "service/Goods.h"
#include "store/BundleController.h"
#include "store/PiggyController.h"
#include "store/StoreCard.h"

namespace {

using engine::Button;
using engine::Entity;
using engine::Ref;
using TIME_IN_MILLISECONDS::DAY;
using TIME_IN_MILLISECONDS::HOUR;
namespace json = boost::json;

// ---- What the server has noted about the player

void OpenChestFor30Hours(json::object& user) {
  user["chestAdsWatchedToday"] = 5;  // all
  user["chestSlots"] = {{"2",
                         {{"chestId", "b"},
                          {"chestType", "GOLD"},
                          {"opensAfterMilliseconds", 30 * HOUR},
                          {"opensAt", Utils::MillisecondsNow() + 30 * HOUR}}}};
}
void PlayHatTrick(json::object& user) {
  user["hatTrickNotes"] = {{"freeAt", Utils::MillisecondsNow() + 2 * HOUR}, {"isGold", true}};
}
void ScratchCard(json::object& user) {
  json::object& cards = user["ruvurarAredeUserData"].as_object();
  cards["_nextPlayableTimeStamp"] = Utils::MillisecondsNow() + 3 * HOUR;
  cards["_allRewardsTillNow"] = json::array();
}

void WearLentFrame(json::object& user) {
  user["rentable_frames_meta"] = {{"frame", {{"8", Utils::MillisecondsNow() + DAY}}}};
  user["questInventory"].as_object()["frame"].as_object()["8"] = service::kLentItem;
  user["questAssetUsed"].as_object()["frame"] = "8";
}

// ---- The next moment at which something changes, in ms from now

std::int64_t Midnight() { return DAY - Utils::MillisecondsNow() % DAY; }
std::int64_t Starter() { return TheUser().StarterPackTimer() * 1000; }
std::int64_t Bundle() { return BundleController::Instance().GetOffers().front()->EndTime() - Utils::MillisecondsNow(); }
std::int64_t Piggy() { return PiggyController::Instance().GetResetRemainingTime(); }
std::int64_t ChestOpens() { return TheUser().GetChestSlotAt("2")->GetTimeLeftToUnlockInMs(); }
std::int64_t ChestVideos() { return ChestController::Instance().TimeToNextAd * 1000 - Utils::MillisecondsNow(); }
std::int64_t HatTrick() { return HatTrickController::Instance().TimeLeftForFreePlay(); }
std::int64_t LentFrame() { return InventoryController::Instance().GetRentableFrameTimeLeft("8"); }
std::int64_t Cards() { return ScratchCards().TimeLeftForFreePlay(); }

void Show(int popup) { PopupController::Instance().ShowPopup(popup); }

struct Row {
  const char* name;
  std::function<void()> open;
  std::int64_t (*end)();
  const char* request = "";  // whose first answer is lost or late
  void (*prepare)(json::object& user) = nullptr;
};

class OfferTimeTest : public AppStage {
 protected:
  OfferTimeTest() { RunningOptions().frameMicros = 250'000; }

  json::object& User() { return service->Players().Find(TheUser().Pid)->user; }
  std::size_t Payments() {
    auto lock = service->Players().Lock();
    const auto* all = User().if_contains("payments");
    return all ? all->as_object().size() : 0;
  }
  void CloseAll() {
    for (int i = 0; i < 3; ++i) {  // some open one after the other
      PopupController::Instance().HideAllActivePopups();
      Step(1);
    }
  }
  bool OpenAnew(const Row& row) {  // after another login
    if (!LoadAgain()) return false;
    CloseAll();
    row.open();
    Step(12);
    return true;
  }
  void PassEnd(const Row& row, service::Fault::Kind fault) {
    if (*row.request) service->Spoil(row.request, {fault});
    RunningOptions().utcStart += row.end() - 2000;
    Step(2.5);
  }

  static Ref<Entity> Top() {
    const auto popup = PopupController::Instance().GetActivePopupComponent();
    return popup ? Ref<Entity>(popup->entity()) : nullptr;
  }
  static Ref<Button> Find(std::string_view name) {
    for (const auto& button : Top()->AllInChildren<Button>())
      if (button->entity().Name() == name && button->entity().IsActiveInScene()) return button;
    ADD_FAILURE() << "there is no button " << name;
    return nullptr;
  }

  // The upper popup: its name, its texts without times, and which buttons can be tapped. Without the player's purse.
  static constexpr const char* kOver = "0s";  // only this time is kept
  static std::vector<std::string> Look() {
    static const std::regex time("[0-9]+[dhms]\\b *");
    const auto top = Top();
    if (!top) return {};
    std::vector<std::string> all{top->Name()};
    for (const auto& label : top->AllInChildren<engine::Label>()) {
      bool isPurse = false;
      for (Ref<Entity> one = label->entity(); one; one = one->Parent())
        isPurse |= one->Name() == "Economy" || one->Name() == "Counters";
      const std::string text = label->Text() == kOver ? kOver : std::regex_replace(label->Text(), time, "T");
      if (label->entity().IsActiveInScene() && !isPurse) all.push_back(label->entity().Name() + ": " + text);
    }
    for (const auto& button : top->AllInChildren<Button>())
      if (button->entity().IsActiveInScene() && button->IsInteractable()) all.push_back(button->entity().Name());
    std::sort(all.begin() + 1, all.end());  // open cards keep their places
    return all;
  }
};

}  // namespace

TEST_F(OfferTimeTest, WhatComesAgainLooksAsAfterAnotherLogin) {
  const auto chest = [] { ::Run(ActionShowChestPopup::Create("2")); };
  const auto frames = [] { ::Run(ActionShowInventoryPopup::Create(InventoryCardType::FRAME)); };
  const auto deal = [this] {
    Show(POPUPS.STORE_POPUP_NEW);
    Step(1);
    for (const auto& card : Top()->AllInChildren<BuyPopupCardnew>())
      if (card->PackageId().starts_with("deal")) return card->entity().AllInChildren<Button>().front()->click.Raise();
  };
  const Row rows[] = {
      {"hat trick", [] { Show(POPUPS.HAT_TRICK_POPUP); }, HatTrick, "", PlayHatTrick},
      {"scratch cards", [] { Show(POPUPS.SCRATCH_MANIA_POPUP); }, Cards, "", ScratchCard},
      {"chest's videos", chest, ChestVideos, "", OpenChestFor30Hours},
      {"chest", chest, ChestOpens, "", OpenChestFor30Hours},
      {"daily deals", [] { Show(POPUPS.STORE_POPUP_NEW); }, Midnight, "/user/storeDailyDeals/getDetails"},
      {"daily deal's preview", deal, Midnight},
      {"lucky chest", [] { Show(POPUPS.LUCKY_CHEST_POPUP); }, Midnight},
      {"dice jackpot", [] { Show(POPUPS.DICE_JACKPOT_POPUP); }, Midnight},
      {"lent frame", frames, LentFrame, "", WearLentFrame},
      {"piggy bank", [] { Show(POPUPS.PIGGY_BANK_POPUP); }, Piggy, "/user/onPiggySettingsChanged"},
  };
  ASSERT_TRUE(LogIn());
  ChestController::SetTaught(ChestController::CHEST_ADS_FTUE);  // shown only once
  for (const Row& row : rows) {
    SCOPED_TRACE(row.name);
    if (row.prepare) {
      auto lock = service->Players().Lock();
      row.prepare(User());
    }
    ASSERT_TRUE(OpenAnew(row));
    const auto before = Look();
    PassEnd(row, service::Fault::NoAnswer);
    Step(20);
    if (Top() && Top()->Name() == "GenericPopup") PopupController::Instance().TryClosingActivePopup();  // a message
    Step(1);
    const auto now = Look();
    ASSERT_FALSE(before.empty());
    EXPECT_THAT(now, testing::Not(testing::Contains(testing::EndsWith(kOver))));
    ASSERT_TRUE(OpenAnew(row));
    if (!now.empty() && now.front() == before.front()) EXPECT_EQ(now, Look());  // else it has closed
  }
}

TEST_F(OfferTimeTest, NothingIsPaidForAfterItsEnd) {
  const struct {
    Row offer;
    const char* button;
  } rows[] = {
      {{"bundle", [] { Show(POPUPS.STORE_POPUP_NEW); }, Bundle}, "Buy"},
      {{"starter pack", [] { Show(PopupController::Instance().GetStarterPackPopupHash()); }, Starter}, "Buy"},
      {{"piggy bank", [] { Show(POPUPS.PIGGY_BANK_POPUP); }, Piggy, "/user/onPiggySettingsChanged"}, "Buy"},
      {{"its reminder", [] { Show(POPUPS.PIGGY_RESET_BREAK_POPUP); }, Piggy}, "Break"},
  };
  ASSERT_TRUE(LogIn());
  for (const auto& [offer, button] : rows) {
    SCOPED_TRACE(offer.name);
    ASSERT_TRUE(OpenAnew(offer));
    const Ref<Button> buy = Find(button);
    ASSERT_TRUE(buy && buy->IsInteractable());
    const std::size_t payments = Payments();
    PassEnd(offer, service::Fault::Late);
    if (buy->entity().IsActiveInScene() && buy->IsInteractable()) buy->click.Raise();
    Step(5);
    service->SendLateAnswers();
    Step(1);
    EXPECT_EQ(Payments(), payments);
  }
}
