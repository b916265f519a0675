#include "startup/UserController.h"

#include "engine/Json.h"
#include "foundation/DaruCache.h"
#include "foundation/Identity.h"
#include "protocol/NetworkController.h"
#include "protocol/UserApiController.h"

namespace {

struct ReceiptGetResponse {
  std::string Receipt, liveServerAddress;
  tsl::ordered_map<std::string, std::string> gameServerMapping;

  FIELDS(Receipt, liveServerAddress, gameServerMapping)
};

}  // namespace

UserModel* UserController::GetCurrentUser() { return HasInstance() ? Instance().User() : nullptr; }

void UserController::Initialize() { LoadCachedUser(); }

void UserController::LoadCachedUser() {
  if (const std::string saved = DaruCache::UserModel(); !saved.empty()) {
    user_ = nullptr;
    if (const auto record = engine::Json::TryParse(saved)) {
      user_ = std::make_unique<UserModel>();
      engine::FromJson(*user_, *record);
    }
  }
  if (!user_ && DaruCache::Pid().empty()) user_ = BuildOfflineUserModel();
}

void UserController::UpdatePersistantUserInfo() {
  if (user_) user_->Flush();
}

std::unique_ptr<UserModel> UserController::BuildOfflineUserModel() {
  auto user = std::make_unique<UserModel>();
  user->Pid = Utils::GenerateOfflinePid();
  user->Name = Utils::GenerateOfflineRandomName();
  user->Coins = 1500;
  return user;
}

void UserController::UpdatePlayerEconomy(std::int64_t coins, std::int64_t cash) {
  if (!user_) return;
  EconomyUpdateEventArgs update{.CoinsUpdated = coins >= 0, .CashUpdated = cash >= 0};
  if (update.CoinsUpdated) update.PrevCoinsValue = std::exchange(user_->Coins, coins);
  if (update.CashUpdated) update.PrevCashValue = std::exchange(user_->Cash, cash);
  OnEconomyUpdated.Raise(update);
}

void UserController::OnCoinsGrant(std::int64_t coins) {
  if (user_) UpdatePlayerEconomy(user_->Coins + coins, -1);
}

void UserController::FetchPlayerReceipt() {
  if (receiptFetchInProgress_ || !user_) return;
  receiptFetchInProgress_ = true;
  user_->SetReceipt("");
  Start(NetworkController::PostRequest<ReceiptGetResponse>(
      UserApiController::Instance().getActiveApiUrl() + "/receipt/get",
      {{"access_token", user_->accessToken}, {"pid", user_->Pid}},
      {this, [this](ResponsePayload<ReceiptGetResponse>& reply) {
         receiptFetchInProgress_ = false;
         if (reply.Success && reply.Payload && user_) {
           user_->SetReceipt(reply.Payload->Receipt);
           user_->globalAddress = reply.Payload->liveServerAddress;
           user_->liveServerAddresses = reply.Payload->gameServerMapping;
         }
         OnReceiptFetch.Raise(!reply.Success);
       }}));
}
