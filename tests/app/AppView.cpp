#include "app/AppView.h"

#include <regex>

#include "challenges/DailyChallengeController.h"
#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/Label.h"
#include "inventory/InventoryController.h"
#include "lobby/LobbyComponent.h"
#include "minievents/MiniEventController.h"
#include "minigames/DiceLandController.h"
#include "minigames/HatTrickController.h"
#include "minigames/RuvurarAredeDataController.h"
#include "player/UserController.h"
#include "popups/PopupController.h"
#include "quest/QuestController.h"
#include "store/NoAdsController.h"

using engine::Entity;
using engine::Ref;

namespace {

// Leaves out the counts of badges, as only some badges have room; the starter pack, which comes back to the place of
// the mini event with the next visit; and the two texts of a bonus, which take turns.
void AddPart(Entity& one, const std::string& look, View& view) {
  std::string path;
  for (Ref<Entity> part = &one; part; part = part->Parent()) {
    const auto group = part->Get<engine::CanvasGroup>();
    if (!part->IsActive() || (group && group->Alpha() == 0)) return;
    if (part->Name() == "Badge" || part->Name() == "Starter" || part->Name() == "Bonus") return;
    path = part->Name() + "/" + path;
  }
  view.insert(path + " " + look);
}

void Look(const Entity& at, View& view) {
  for (const auto& label : at.AllInChildren<engine::Label>()) AddPart(label->entity(), label->Text(), view);
  for (const auto& button : at.AllInChildren<engine::Button>())
    AddPart(button->entity(), button->IsInteractable() ? "works" : "is off", view);
}

View WithoutTimes(const View& view) {
  static const std::regex time("[0-9]+[dhms]\\b *|[0-9]{12,}");
  View others;
  for (const std::string& one : view) others.insert(std::regex_replace(one, time, ""));
  return others;
}

void AddFact(View& all, const std::string& name, const engine::Json& value) {
  constexpr double kTime = 1e7;  // ms; nothing else is that large
  static const std::regex time("[Tt]ime[^ ]*$");
  const bool isTime = (value.IsNumber() && value.Double() > kTime) || std::regex_search(name, time);
  if (value.IsObject())
    for (const auto& [key, member] : value.Members()) AddFact(all, fmt::format("{} {}", name, key), member);
  else
    all.insert(fmt::format("{}: {}", name, isTime ? "a time" : value.Write()));
}
template <class T>
void AddFact(View& all, const std::string& name, const T& record) {
  AddFact(all, name, engine::Json::Parse(engine::ToJson(record)));
}

}  // namespace

View LobbyView() {
  View view;
  Look(engine::FindObject<LobbyComponent>()->entity(), view);
  return view;
}

View PopupsView() {
  View view;
  for (int i = 1; const auto popup = PopupController::Instance().GetPopupInstance(i); ++i) Look(*popup, view);
  return view;
}

std::vector<std::string> Changes(const View& before, const View& after) {
  const View then = WithoutTimes(before), now = WithoutTimes(after);
  std::vector<std::string> changes;
  for (const auto& [from, to, sign] : {std::tuple(&then, &now, '-'), {&now, &then, '+'}}) {
    std::vector<std::string> only;
    std::ranges::set_difference(*from, *to, std::back_inserter(only));
    for (const std::string& one : only) changes.push_back(fmt::format("{} {}", sign, one));
  }
  return changes;
}

View KnownByApp() {
  const MiniEventsData* event = MiniEvents().MiniEventsData();
  const RuvurarAredeUserDataDto& cards = ScratchCards().Run();
  View all = {fmt::format("no ads: {}", NoAdsController::Instance().HasNoAds()),
              fmt::format("days without ads on sale: {}", NoAdsController::Instance().GetOffers().size()),
              fmt::format("keys: {}, boosts: {}", event ? event->MilestoneProgression : 0,
                          event ? event->boostData.cashBoosterUseCount : 0),
              fmt::format("free turn with the hats: {}", HatTrickController::Instance().TimeLeftForFreePlay() == 0),
              fmt::format("scratch cards: level {}, paid: {}", cards.currentLevel, cards.isAPaidUser)};
  AddFact(all, "player", TheUser());
  AddFact(all, "items", Inventory().Inventory);
  AddFact(all, "fragments", Inventory().FragmentProgress);
  DailyChallengeData challenge = DailyChallenges().Data();
  for (auto& task : challenge.tasks) task.taskName.clear();  // in the language of the last login
  AddFact(all, "challenge", challenge);
  AddFact(all, "island", Land().Progress());
  AddFact(all, "owed by the last quest", QuestController::Instance().GetEventEndRewards());
  return all;
}
