#pragma once
// The player of this device, and the one door through which his money changes.

#include <memory>

#include "foundation/AbstractController.h"
#include "startup/UserModel.h"

struct EconomyUpdateEventArgs {
  bool CoinsUpdated = false, CashUpdated = false;
  std::int64_t PrevCoinsValue = 0, PrevCashValue = 0;  // 0 for one that was not updated
};

class UserController : public AbstractController<UserController> {
 public:
  static UserModel* GetCurrentUser();  // null while there is none
  UserModel* User() const { return user_.get(); }
  void SetCurrentUser(std::unique_ptr<UserModel> user) { user_ = std::move(user); }
  void LoadCachedUser();            // the one of the last run, else one who plays offline
  void UpdatePersistantUserInfo();  // saves him
  // One who plays without the server, known by this device.
  static std::unique_ptr<UserModel> BuildOfflineUserModel();

  // A negative value leaves that currency as it is.
  void UpdatePlayerEconomy(std::int64_t coins, std::int64_t cash);
  void OnCoinsGrant(std::int64_t coins);
  std::int64_t EarnXp(std::int64_t xp) { return user_ ? user_->Xp += xp : xp; }  // tells what he has now
  engine::Event<const EconomyUpdateEventArgs&> OnEconomyUpdated;

  // Asks the server for the right to join a room. Every answer is told, with true for a failed one.
  void FetchPlayerReceipt();
  engine::Event<bool> OnReceiptFetch;

  // The server's record of the player has come; stays so.
  bool UserFetchComplete() const { return isUserFetchComplete_; }
  void SetUserFetchComplete() { isUserFetchComplete_ = true; }

 protected:
  void Initialize() override;

 private:
  std::unique_ptr<UserModel> user_;
  bool receiptFetchInProgress_ = false;
  bool isUserFetchComplete_ = false;
};

// The player of this device, to read from; an empty one while there is none.
inline const UserModel& TheUser() {
  static const UserModel none;
  const UserModel* user = UserController::GetCurrentUser();
  return user ? *user : none;
}
