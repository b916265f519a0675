// What watched films pay, as the server of the advertisers tells it.

#include <algorithm>

#include "service/Achievements.h"
#include "service/Goods.h"
#include "service/Requests.h"

namespace service {
namespace {

void PayCoins(Request& request, std::int64_t coins) {
  request.player->AddCoins(coins);
  Announce(request.players, *request.player, "chips_update", coins);
}
void PayFreeCoins(Request& request) { PayCoins(request, request.player->Number("ads_reward")); }
void PayCash(Request& request) {
  const std::int64_t cash = request.player->Number("cashOnAdsReward");
  request.player->Add("gems", cash);
  Announce(request.players, *request.player, "gems_update", cash);
}

// What he has lost or won at the last table, which only the app knows.
void PayRecovery(Request& request) {
  constexpr std::int64_t kMost = 1'000'000'000;
  PayCoins(request, std::clamp<std::int64_t>(std::atoll(request.Field("Recovery").c_str()), 0, kMost));
}

void HastenChest(Request& request) { HastenChest(*request.player, request.Field("slotIndex"), request.players.now); }

void PayPicture(Request& request) {
  json::object& user = request.player->user;
  json::value& timers = user["adAvatarTimer"];
  if (!timers.is_object()) timers.emplace_object();
  timers.as_object()[request.Field("avatarId")] =
      request.players.now + request.player->Number("ltvAdProfileGrantDuration");
}

// One step towards a thing; the last one brings it.
void PayItem(Request& request) {
  constexpr int kForFilms = 1;
  const CatalogPack* pack = FindPack(request.Field("packId"));
  if (!pack || pack->price->at("purchaseWithNew").to_number<int>() != kForFilms)
    throw Refused(Refused::BadParameters, "it is not had for films");
  json::object& left = Part(Part(request.player->user, "inventoryAssetProgressLeft"), pack->kind);
  json::value& films = left[pack->item];
  films = (films.is_number() ? films : pack->price->at("amount")).to_number<std::int64_t>() - 1;
  if (films.as_int64() > 0) return;
  left.erase(pack->item);
  Gifts(*request.player).Item(pack->kind, pack->item);
  if (pack->kind == "dice") Achieve(*request.player, "DICE_HUNTER");
  if (pack->kind == "frame") Achieve(*request.player, "WALL_FRAMES");
}

constexpr struct {
  std::string_view placement;
  void (*pay)(Request& request);
} kPlacements[] = {
    {"cash_on_ads", PayCash},
    {"daru_recover_coins", PayRecovery},
    {"Chest_Timer_Reduction", HastenChest},
    {"daru_profile_ads", PayPicture},
    {"daru_collectable_ads", PayItem},
    {"mini_event_boost", BoostMiniEvent},
    {"mini_events_bonus_ads", PayBonusKeys},
    {"daru_daily_challenges", MoveChallenge},
    {"daru_daily_bonus_v1", DoubleBonus},
};

json::object CountFilm(Request& request) {
  json::object& user = request.player->user;
  const std::string placement = request.Field("placementId");
  if (placement.empty()) throw Refused(Refused::BadParameters, "a film for nothing");
  json::value& counts = user["adsShownCount"];
  if (!counts.is_object()) counts.emplace_object();
  json::value& count = counts.as_object()[placement];
  count = (count.is_int64() ? count.as_int64() : 0) + 1;

  const json::value* wall = user.if_contains("offerwallData");
  const json::value* free = wall && wall->is_object() ? wall->as_object().if_contains("placementName") : nullptr;
  if (free && *free == json::value(placement)) PayFreeCoins(request);
  for (const auto& one : kPlacements)
    if (one.placement == placement) one.pay(request);
  return {};
}

constexpr Row kFilms[] = {{"/user/adWatched", CountFilm}};

}  // namespace

std::span<const Row> FilmRows() { return kFilms; }

}  // namespace service
