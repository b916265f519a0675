// The bonus of each day: it is granted as soon as it is due and somebody asks, and told once.

#include "service/Goods.h"
#include "service/Requests.h"

namespace service {
namespace {

constexpr std::int64_t kDay = 86'400'000;  // ms
constexpr std::int64_t kDays = 7;

std::int64_t Number(const json::object& from, std::string_view key) {
  const json::value* found = from.if_contains(key);
  return found && found->is_number() ? found->to_number<std::int64_t>() : 0;
}

// In coins, cash and experience, of which he gets each.
json::object Reward(Player& player) {
  if (!player.user.contains("progressiveDailyBonusData")) return {{"coins", Number(Part(player.user, "bMeta"), "coins")}};
  json::object& days = Part(player.user, "progressiveDailyBonusData");
  return Part(Part(days, "config"), std::to_string(Number(days, "currentDay")));
}

void Give(Player& player) {
  const json::object reward = Reward(player);
  for (const auto& [key, money] : {std::pair{"coins", "coins"}, {"gems", "cash"}, {"xp", "xp"}})
    if (const std::int64_t amount = Number(reward, key); amount > 0) Gifts(player).Money(money, amount);
}

bool Grant(Player& player, std::int64_t now) {
  if (player.Number("bonusAt") > now) return false;
  if (player.user.contains("progressiveDailyBonusData")) {
    json::object& days = Part(player.user, "progressiveDailyBonusData");
    days["currentDay"] = Number(days, "currentDay") % kDays + 1;
  }
  Give(player);
  player.user["bonusAt"] = now + kDay;
  player.user["bonusDoubled"] = false;
  return true;
}

void TellTime(Player& player, std::int64_t now) {
  constexpr std::int64_t kAlmostADay = 84'600;  // s
  const std::int64_t left = std::max<std::int64_t>(1, (player.Number("bonusAt") - now + 999) / 1000);
  player.user["time_remaining_in_next_collect"] = left;
  if (player.Number("dlb_off") != -1) player.user["dlb_off"] = std::max<std::int64_t>(0, kAlmostADay - left);
}

void Begin(Player& player, std::int64_t now) {
  if (!player.user.contains("bonusAt"))
    player.user["bonusAt"] = now + player.Number("time_remaining_in_next_collect") * 1000;
}

json::object Claim(Request& request) {
  Player& player = *request.player;
  const std::int64_t now = request.players.now;
  Begin(player, now);
  const bool isGranted = Grant(player, now);
  TellTime(player, now);
  json::object answer{{"daily_bonus_value", isGranted ? std::max<std::int64_t>(1, Number(Reward(player), "coins")) : 0},
                      {"next_daily_bonus", player.Number("time_remaining_in_next_collect")},
                      {"rcpt", player.NewReceipt()},
                      {"dlb_off", player.Number("dlb_off")}};
  for (const char* key : {"bMeta", "progressiveDailyBonusData"})
    if (const json::value* value = player.user.if_contains(key)) answer[key] = *value;
  return answer;
}

constexpr Row kBonus[] = {{"/user/claimbonus", Claim}};

}  // namespace

std::span<const Row> BonusRows() { return kBonus; }

void KeepBonus(Player& player, std::int64_t now, bool isQuiet) {
  Begin(player, now);
  if (!isQuiet && Grant(player, now)) player.user["daily_bonus_granted"] = true;
  TellTime(player, now);
}

void DoubleBonus(Request& request) {
  Player& player = *request.player;
  if (player.user["bonusDoubled"] == json::value(true)) return;
  player.user["bonusDoubled"] = true;
  Give(player);
}

}  // namespace service
