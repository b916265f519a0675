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
  // Asked for before the last change: it is kept, and he has to be asked for again. The next one gets from it what the
  // server tells only once. When none comes, it is the best that there is; null when there is none.
  bool IsOld(UserGetResponse& document);
  std::shared_ptr<UserGetResponse> TakeOldDocument() { return std::exchange(oldDocument_, nullptr); }
  void UpdateUserFetchInProgress(bool isInProgress) { userFetchInProgress_ = isInProgress; }
  void ParseUserGetResponse(const UserGetResponse& reply);  // makes him the player, and tells all features
  void ParseUserGetResponseForDeletedUser(const UserGetResponse& reply);
  void ParseUserGetResponseForDeleteInitiatedUser(const UserGetResponse& reply);
  void StartExtendedUserDataGet();  // what follows it
  // After that of the server, not after one that this device has made.
  engine::Event<const UserGetResponseData&> OnUserGetComplete;
  bool UserFetchComplete() const { return isUserFetchComplete_; }  // stays so

  // ---- Changes that the server has booked. Its answers overtake each other, so each change makes old whatever was
  // asked for before: that is asked for again in place of being used, and a receipt puts right what was overtaken. This
  // happens by itself for a feature that calls, as soon as its answer is there,
  //
  //   TakeBalance            with what he has now
  //   Spend                  with what he has paid
  //   OnCoinsGrant and so on with what he has won, if he sees it at once
  //   ShowLater, then Show   with what a popup shows him piece by piece
  //   NoteChange             after what no receipt tells: what he wears, his name, a chest that is being unlocked
  //   FetchPlayerReceipt     after what it can't know: an answer that was lost, news of the server
  //
  // What wasn't told is negative.
  void TakeBalance(const Balance& told, const Balance& next = {});  // `next` is in it, and a popup is about to show it
  void Spend(std::int64_t coins, std::int64_t cash);
  void OnCoinsGrant(std::int64_t coins);
  void OnCashGrant(std::int64_t cash);
  void OnXpGrant(std::int64_t xp);
  void NoteChange() { ++changes_; }
  bool IsInsufficientCurrency(std::string_view currencyType, double price) const;
  engine::Event<const EconomyUpdateEventArgs&> OnEconomyUpdated;

  // The balance stands without what is still to be shown, whatever the server tells meanwhile. The popup says what it
  // is going to show, and as it hides it shows the rest at once. After a kill it is all there. A negative amount is
  // left to another popup, which comes next. A level that he reaches as it is shown is celebrated.
  void ShowLater(const Balance& granted);
  void Show(const Balance& granted);

  // ---- Receipt: what holds now, and a ticket to join a room. Told once there is one, with true when there is none;
  // his document brings one, too.
  void FetchPlayerReceipt();  // what is on its way is old
  void AwaitReceipt();        // nothing has changed, but a ticket is wanted: what is on its way will do
  bool IsReceiptFetchInProgress() const { return receiptFetchInProgress_; }
  engine::Event<bool> OnReceiptFetch;

  // ---- Private tables
  void OnPrivateInvite(const std::string& code);    // from a link; waits for the first lobby
  void CheckAndInitiatePrivateJoin();               // the lobby is there
  void ForgetTableQuestion() { ++tableQuestion_; }  // a late answer leads nowhere
  void GetPrivateTableInfo(const std::string& code);

  // ---- Requests for features
  using AccountListener = engine::Callback<ResponsePayload<AccountDeleteResponse>&>;
  void ChangePlayerProfile(const std::string& name, int avatarId, const std::string& country);
  engine::Event<> OnPlayerProfileUpdated;  // as it is asked for, and once it is done
  void OnRatingGiven();
  void SendFeedback(const std::string& feedback, int rating);
  void DeleteUserAccount(AccountListener listener);
  void RevokeDeletionOfUserAccount(AccountListener listener);
  void RemoveFriends(const std::vector<std::string>& pids, engine::Callback<bool> done = {});  // whether they are gone
  void ClaimBonus();                                                                           // the one of midnight
  void SendWinResultShare(const std::string& context);
  void SetFirebaseToken(const std::string& token);              // for push notifications
  void sendCleverTapEvent(const std::string& eventName) const;  // with what waits for him in the lobby

  // ---- What the lobby and features leave here for each other
  ::TimeUtility TimeUtility;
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
  void UpdatePlayerEconomy(std::int64_t coins, std::int64_t cash);
  void SetBalance(const Balance& told);
  void Changed();
  void AskForReceipt();
  void OnReceipt(ResponsePayload<ReceiptGetResponse>& reply, int asOf);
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
  int changes_ = 0;       // booked by the server, as far as this device knows
  int documentAsOf_ = 0;  // how many of them there were as it was asked for
  int known_ = 0;         // how many the last answer knew that was used
  int oldDocuments_ = 0;  // in a row
  std::shared_ptr<UserGetResponse> oldDocument_;
  std::shared_ptr<ReceiptGetResponse> oldReceipt_;
  bool receiptFetchInProgress_ = false, userFetchInProgress_ = false;
  bool isUserFetchComplete_ = false;
  std::optional<bool> isUpgrade_;
  std::optional<int> languageSent_;  // with which the server was asked
  std::vector<std::string> eventDeleteIds_;
  int tableQuestion_ = 0;
};
extern template void AbstractController<UserController>::Make();

// The player of this device, to read from; an empty one while there is none.
const UserModel& TheUser();
