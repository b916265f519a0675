#pragma once
// The player of this device, and the one door through which his money changes: who he is, what the server tells of him,
// and what is asked of it for him.

#include <memory>
#include <optional>

#include "foundation/AbstractController.h"
#include "foundation/Clock.h"
#include "player/UserModel.h"

struct AccountDeleteResponse;
struct ChangeProfileResponse;
struct PrivateTableInfoResponse;
struct ReceiptGetResponse;
template <class T>
struct ResponsePayload;

struct EconomyUpdateEventArgs {
  bool CoinsUpdated = false, CashUpdated = false;
  std::int64_t PrevCoinsValue = 0, PrevCashValue = 0;  // 0 for one that was not updated
};

class UserController : public AbstractController<UserController> {
 public:
  // ---- The player
  static UserModel* GetCurrentUser();  // null while there is none
  UserModel* User() const { return user_.get(); }
  void SetCurrentUser(std::unique_ptr<UserModel> user) { user_ = std::move(user); }
  void LoadCachedUser();            // the one of the last run, else one who plays offline
  void UpdatePersistantUserInfo();  // saves him
  // One who plays without the server, known by this device.
  static std::unique_ptr<UserModel> BuildOfflineUserModel();
  bool IsUpgradeScenario();  // the app before this one has left a player

  // ---- His document
  using UserGetListener = engine::Callback<ResponsePayload<UserGetResponse>&>;
  void StartUserGet(UserGetListener listener);
  void UpdateUserFetchInProgress(bool isInProgress) { userFetchInProgress_ = isInProgress; }
  void ParseUserGetResponse(const UserGetResponse& reply);  // makes him the player, and tells all features
  void ParseUserGetResponseForDeletedUser(const UserGetResponse& reply);
  void ParseUserGetResponseForDeleteInitiatedUser(const UserGetResponse& reply);
  void StartExtendedUserDataGet();  // what follows it
  // After that of the server, not after one that this device has made.
  engine::Event<const UserGetResponseData&> OnUserGetComplete;
  bool UserFetchComplete() const { return isUserFetchComplete_; }  // stays so

  // ---- Money and experience. A negative value leaves that currency as it is.
  void UpdatePlayerEconomy(std::int64_t coins, std::int64_t cash);
  void Spend(std::int64_t coins, std::int64_t cash);
  void OnCoinsGrant(std::int64_t coins);
  void OnCashGrant(std::int64_t cash);
  void OnXpGrant(std::int64_t xp);  // may be negative
  bool IsInsufficientCurrency(std::string_view currencyType, double price) const;
  engine::Event<const EconomyUpdateEventArgs&> OnEconomyUpdated;

  // ---- What a popup shows piece by piece. The server has granted it all, but the balance stands without it, also when
  // the server tells a new one, until each piece is shown. The popup says what it is going to show, and as it hides it
  // shows the rest at once. After a kill it is all there. A negative amount is shown by somebody else.
  void ShowLater(const Balance& granted);
  void Show(const Balance& granted);
  // What the server has told. `next` is in it, and a popup is about to show it.
  void TakeBalance(const Balance& told, const Balance& next = {});

  // ---- Receipt: what games, purchases and claims have changed, and the right to join a room. Every answer is told,
  // with true for a failed one.
  void
  FetchPlayerReceipt();  // once more when one that is on its way has come, which may be older than what has changed
  bool IsReceiptFetchInProgress() const { return receiptFetchInProgress_; }
  engine::Event<bool> OnReceiptFetch;

  // ---- Private tables
  void OnPrivateInvite(const std::string& code);  // from a link; waits for the first lobby
  void CheckAndInitiatePrivateJoin();             // the lobby is there
  void GetPrivateTableInfo(const std::string& code);

  // ---- Requests for features
  using AccountListener = engine::Callback<ResponsePayload<AccountDeleteResponse>&>;
  void ChangePlayerProfile(const std::string& name, int avatarId, const std::string& country);
  engine::Event<> OnPlayerProfileUpdated;  // as it is asked for, and once it is done
  void OnRatingGiven();
  void SendFeedback(const std::string& feedback, int rating);
  void DeleteUserAccount(AccountListener listener);
  void RevokeDeletionOfUserAccount(AccountListener listener);
  void RemoveFriends(const std::vector<std::string>& pids);
  void ClaimBonus();  // the one of midnight
  void SendWinResultShare(const std::string& context);
  void SetFirebaseToken(const std::string& token);              // for push notifications
  void sendCleverTapEvent(const std::string& eventName) const;  // with what waits for him in the lobby

  // ---- What the lobby and features leave here for each other
  TimeUtility TimeUtility;
  bool ShouldShowInAppRatingPopupOnLobbyLoad = false, ShouldShowReferralPopup = false;
  bool ShouldShowAdsOnLobbyLoad = true, InterstitialAdsShowedAfterLobbyLoad = false, LobbyLoaded = false;
  bool ShouldDelayLobbyNotifs() const;  // a new player first gets to know the lobby
  const std::vector<std::string>& GetDeleteIds() const { return eventDeleteIds_; }  // tasks that the server has removed

  // ---- The question whether ads may know him
  AttPopupData GetPopupData() const;  // in his language
  std::vector<int> GetATTSchedule() const;

 protected:
  void Initialize() override;

 private:
  void TellFeatures(const UserGetResponse& reply);
  void OnOnlineLoginComplete();
  void CountLoad(const UserGetResponse& reply) const;
  void TakeReceipt(const ReceiptGetResponse& receipt);
  void CheckAndUpdateToken();

  struct PrivateJoin {
    std::string roomId, address, sslAddress;
    RuleType ruleType = RuleType::NONE;
    std::int64_t betAmount = -1;  // that for none
    bool isByCode = false;        // he may not have the coins for it
    bool isVideoAudioEnabled = false;
    std::string agoraToken;
  };
  void OnPrivateTableInfoComplete(ResponsePayload<PrivateTableInfoResponse>& reply);
  void CheckRoomJoinInfo(const UserGetResponse& reply);
  engine::Routine DelayPrivateTableJoin(PrivateJoin join);
  void ProcessPrivateTableJoin(const PrivateJoin& join);

  std::unique_ptr<UserModel> user_;
  bool receiptFetchInProgress_ = false, isReceiptOutdated_ = false, userFetchInProgress_ = false;
  bool isUserFetchComplete_ = false;
  std::optional<bool> isUpgrade_;
  std::optional<int> languageSent_;  // with which the server was asked
  std::vector<std::string> eventDeleteIds_;
};
extern template void AbstractController<UserController>::Make();

// The player of this device, to read from; an empty one while there is none.
const UserModel& TheUser();
