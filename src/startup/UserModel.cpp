#include "startup/UserModel.h"

#include "config/ConfigurationController.h"
#include "engine/Json.h"
#include "foundation/Clock.h"
#include "foundation/DaruCache.h"
#include "rules/GameRule.h"

namespace {

const PlayerLevelsConfig& Levels() { return ConfigurationController::Instance().LevelConfiguration(); }

}  // namespace

void UserModel::Flush() const { DaruCache::SaveUserModel(engine::ToJson(*this)); }

int UserModel::Level() const { return Levels().GetLevelForXp(Xp); }

std::int64_t UserModel::GetMinXpForCurrentLevel() const { return Levels().GetMinXpForLevel(Level()); }

float UserModel::GetLevelProgressPercent() const {
  const std::int64_t from = GetMinXpForCurrentLevel(), to = Levels().GetMinXpForLevel(Level() + 1);
  return to == -1 ? 100 : static_cast<float>(Xp - from) * 100 / static_cast<float>(to - from);
}

void UserModel::IncrementGamesPlayed(RuleType ruleType, GameType) {
  ++GamesPLayed;
  if (IsParchisiMode(ruleType)) ++GamesPlayedParcheesi;
}

std::string UserModel::KeyOf(RuleType ruleType, GameType gameType) {
  return fmt::format("{}_{}", static_cast<int>(ruleType), static_cast<int>(gameType));
}

std::string UserModel::Receipt() const {
  constexpr std::int64_t kLifetime = 480;
  return Utils::SecondsNow() - receiptTimestamp_ >= kLifetime ? "" : receipt_;
}

void UserModel::SetReceipt(std::string receipt) {
  receipt_ = std::move(receipt);
  if (!receipt_.empty()) receiptTimestamp_ = Utils::SecondsNow();
}

std::string UserModel::GetLiveServerAddress(RuleType rule, GameType mode, std::int64_t bet, bool secure) const {
  if (!secure && !inviteLiveServerAddress.empty()) return inviteLiveServerAddress;
  if (!inviteSslServerAddress.empty()) return inviteSslServerAddress;
  if (!inviteLiveServerAddress.empty()) return "";

  constexpr int kAny = -1;
  const int r = static_cast<int>(rule), m = static_cast<int>(mode);
  const std::int64_t keys[][3] = {{r, m, bet},    {r, m, kAny},      {r, kAny, bet},  {r, kAny, kAny},
                                  {kAny, m, bet}, {kAny, kAny, bet}, {kAny, m, kAny}, {kAny, kAny, kAny}};
  for (const auto& key : keys) {
    auto found = liveServerAddresses.find(fmt::format("{}{}_{}_{}", secure ? "wss_" : "", key[0], key[1], key[2]));
    if (found != liveServerAddresses.end()) return found->second;
  }
  return secure ? globalSslAddress : globalAddress;
}

// ---- As the server has set it for him

bool UserModel::HasDiceSound(const std::string& diceId) const {
  return std::find(SFXDiceList.begin(), SFXDiceList.end(), diceId) != SFXDiceList.end();
}

std::string UserModel::LeavePopUpToken(int variant, const char* name) const {
  auto tokens = leavePopUpKeys.find(std::to_string(variant));
  if (tokens == leavePopUpKeys.end()) return "";
  auto found = tokens->second.find(name);
  return found == tokens->second.end() ? "" : found->second;
}
