// Codes by which friends come into the game, and what they bring to who has invited them.

#include "service/Goods.h"
#include "service/Requests.h"

namespace service {
namespace {

constexpr std::int64_t kMostFriends = 5;

// Another friend has joined.
void Join(Player& player) {
  json::object& progress = Part(player.user, "referral_data");
  std::int64_t& joined = progress["successful_referrals"].as_int64();
  joined = std::min(joined + 1, kMostFriends);
}

// The people of the documents have one, too: INES77.
bool IsOfPeople(const Players& players, std::string_view code) {
  for (const std::vector<Person>* people : {&players.Friends(), &players.Strangers()})
    for (const Person& one : *people) {
      std::string own = one.name + one.pid.substr(one.pid.size() - std::min<std::size_t>(2, one.pid.size()));
      std::ranges::transform(own, own.begin(), [](unsigned char c) { return std::toupper(c); });
      if (own == code) return true;
    }
  return false;
}

json::object EnterCode(Request& request) {
  Player& player = *request.player;
  const std::string code = request.Field("code");
  Player* owner = request.players.FindByPromoCode(code);
  const json::value* isOver = player.user.if_contains("hideReferralCode");
  if (owner == &player || (isOver && *isOver == json::value(true)) || (!owner && !IsOfPeople(request.players, code)))
    throw Refused(Refused::BadParameters, "that code brings him nothing");
  const std::int64_t granted = player.Number("refGrant");
  player.AddCoins(granted);
  player.user["hideReferralCode"] = true;
  json::object& used = Part(player.user, "promo_data");
  used["whatsapp"] = used["whatsapp"].is_int64() ? used["whatsapp"].as_int64() + 1 : 1;
  if (owner) {
    owner->AddCoins(owner->Number("refGrant"));
    if (owner->user.contains("referral_data")) Join(*owner);
  }
  json::object answer{{"type", "3"}, {"chips", granted}, {"gems", 0}};
  if (const json::value* progress = player.user.if_contains("referral_data")) answer["referral_data"] = *progress;
  return answer;
}

// Cash for each friend, and something to own for the last one of a level.
json::object Collect(Request& request) {
  Player& player = *request.player;
  if (!player.user.contains("referral_data")) throw Refused(Refused::BadParameters, "he invites nobody");
  json::object& progress = Part(player.user, "referral_data");
  const auto number = [&](const char* key) -> std::int64_t& { return progress.at(key).as_int64(); };
  if (number("cash_claimed") >= std::min(kMostFriends, number("successful_referrals")))
    throw Refused(Refused::BadParameters, "nothing waits for him");
  const std::int64_t cash = number("cash_to_claim"), claimed = ++number("cash_claimed");
  player.Add("gems", cash);
  const json::array& levels = progress.at("rewardLevels").as_array();
  std::int64_t& level = number("currentRewardLevel");
  if (const auto place = static_cast<std::size_t>(level - 1); place < levels.size() && levels[place] == claimed) {
    const std::string key = std::to_string(level);
    const std::string kind = progress.at("rewardType").at(key).as_string().c_str();
    Gifts(player).Item(kind, progress.at("reward_dice_asset_id").at(key).as_string().c_str());
    ++number(kind == "frame" ? "frame_claimed" : "dice_claimed");
    if (place + 1 < levels.size()) ++level;
  }
  Join(player);  // so that there is more to collect
  return {{"type", "5"}, {"chips", 0}, {"gems", cash}, {"referral_data", progress}};
}

json::object EarnChips(Request& request) {
  const std::string type = request.Field("type");
  if (type == "3") return EnterCode(request);
  if (type == "5") return Collect(request);
  throw Refused(Refused::BadParameters, "there is no such promotion");
}

constexpr Row kReferrals[] = {{"/earn/chips", EarnChips}};

}  // namespace

std::span<const Row> ReferralRows() { return kReferrals; }

}  // namespace service
