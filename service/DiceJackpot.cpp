// The jackpot: a bet on the sum of two dice.

#include <charconv>

#include "engine/Formula.h"
#include "service/Goods.h"
#include "service/Moments.h"
#include "service/Requests.h"

namespace service {
namespace {

constexpr std::int64_t kMinBet = 500, kMaxBet = 10'000'000;
enum { Below = 1, Seven, Above };

// The prize of the 7 if it pays cash, by the formula that the player was sent: five times the bet at the store's
// prices, so that it is worth as much as the other cards.
std::int64_t CashFor(const Player& player, std::int64_t bet) {
  const std::string formula = player.user.at("jackpotCashBetFormula").as_string().c_str();
  return static_cast<std::int64_t>(engine::Formula::Value(formula, {{"%bet%", static_cast<double>(bet)}}).value());
}

std::int64_t Whole(const std::string& text) {
  std::int64_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? number : 0;
}

// A test or a player of these servers may have chosen them: {"next": {"dice": [3, 4]}}.
json::array ThrowDice(Player& player) {
  if (json::value* next = player.user.if_contains("next"); next && next->is_object())
    if (json::object& chosen = next->as_object(); chosen.contains("dice")) {
      json::array dice = chosen.at("dice").as_array();
      chosen.erase("dice");
      return dice;
    }
  return {Chance(1, 6), Chance(1, 6)};
}

// Four times the bet for the players of that experiment.
std::int64_t TimesForSeven(const Request& request) {
  if (auto told = request.players.variants.find("daru_dice_sum_game"); told != request.players.variants.end())
    return told->second == 2 ? 4 : 3;
  const json::value* variants = request.player->user.if_contains("experiments");
  const json::value* variant =
      variants && variants->is_object() ? variants->as_object().if_contains("daru_dice_sum_game") : nullptr;
  return variant && *variant == json::value(2) ? 4 : 3;
}

json::object Roll(Request& request) {
  Player& player = *request.player;
  const std::int64_t bet = Whole(request.Field("betAmount")), card = Whole(request.Field("betType"));
  if (bet < kMinBet || bet > kMaxBet) throw Refused(Refused::BadParameters, "there is no such bet");
  if (card < Below || card > Above) throw Refused(Refused::BadParameters, "there is no such card");
  Pay(player, "coins", bet);

  const json::array dice = ThrowDice(player);
  const std::int64_t sum = dice.at(0).to_number<std::int64_t>() + dice.at(1).to_number<std::int64_t>();
  const bool won = card == (sum < 7 ? Below : sum == 7 ? Seven : Above);
  json::value& cashTurn = player.user["jackpotCashTurn"];
  const bool paysCash = card == Seven && cashTurn == json::value(true);
  std::int64_t prize = 0;
  if (won) prize = paysCash ? CashFor(player, bet) : bet * (card == Seven ? TimesForSeven(request) : 2);
  Gifts(player).Money(paysCash ? "cash" : "coins", prize);
  cashTurn = Chance(1, 5) == 1;

  json::object answer = Receipt(player);
  CountQuestTasks(player, {.what = Moment::JackpotRolled, .time = request.players.now}, answer, "playJackpotNotifData");
  for (const char* key : {"jackpot_default_betamount", "jackpotCashTurn"})
    if (const json::value* told = player.user.if_contains(key)) answer[key] = *told;
  answer["rollVal"] = dice;
  answer["rollValueSum"] = sum;
  answer["won"] = won;
  answer["winAmount"] = prize;
  return answer;
}

constexpr Row kDiceJackpot[] = {{"/user/diceJackpotRollUpdate", Roll}};

}  // namespace

std::span<const Row> DiceJackpotRows() { return kDiceJackpot; }

}  // namespace service
