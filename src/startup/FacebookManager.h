#pragma once
// The player's session on the social network, his friends there, and the requests that he sends them.

#include <string>
#include <vector>

#include "foundation/AbstractController.h"

namespace engine {
struct SocialLogin;
struct SocialRequestResult;
}  // namespace engine
struct FriendInfo;
struct ViralData;

// A reload keeps it.
class FacebookManager : public AbstractController<FacebookManager> {
 public:
  // ---- The session, as the network has it now; texts are empty without one
  bool IsInitialized() const;
  bool IsLoggedIn() const;
  std::string CurrentUserId() const;
  std::string AccessToken() const;
  bool HasValidAccessToken() const;
  bool HasValidSession() const { return !loginInProgress_; }  // no login dialog is open

  // ---- Logging in
  // Told once, with whether it went well, when the initialisation ends.
  void SetInitListener(engine::Callback<bool> listener) { onInitComplete_ = std::move(listener); }
  // Waits for the initialisation. One that comes while the dialog is open takes over its answer.
  void StartFbLogin(engine::Callback<> success, engine::Callback<const std::string&> fail);
  void ResetProgress();
  void Logout();

  // ---- Friends and requests
  void GetFriendsPlayingThisGame();  // they go to FriendController
  void InviteFBFriend();             // those who don't play yet
  void RequestViralKeys(const ViralData& configuration, const std::vector<std::string>& toList);
  engine::Event<const std::vector<std::string>&> OnFBAppRequestCallback;  // to whom the keys' request went

 protected:
  void Initialize() override;
  void OnFrame() override;

 private:
  void InitializeNetwork();
  void OnInitComplete();
  void HandleResult(const engine::SocialLogin& result);
  void SetLoginInProgress(bool value);
  void FetchFriends(const std::string& query, std::vector<FriendInfo> friends);
  void OnFriends(const std::string& answer, std::vector<FriendInfo> friends);
  void OnRequestSent(const engine::SocialRequestResult& result);

  bool loginInProgress_ = false;
  bool queueForceLoginOnFbInit_ = false;
  float currentTimePassed_ = 0;  // s since the last try to initialise
  engine::Callback<> loginSuccessHandler_;
  engine::Callback<const std::string&> loginFailHandler_;
  engine::Callback<bool> onInitComplete_;
};
extern template void AbstractController<FacebookManager>::Make();
