#pragma once
// The studio's backend. Each call is awaited, and throws a QJException when it fails:
//
//   PlayerFriendsResponse reply = co_await ZenkApiCalls::Instance().fetchFriends(token, pid);

#include "foundation/AbstractController.h"
#include "sdk/HttpUtils.h"
#include "sdk/ZenkRecords.h"

class ZenkApiCalls : public AbstractController<ZenkApiCalls> {
 public:
  // A reply without data gives the last data of this run.
  engine::Pending<PlayerLoadResponse> zenkMethodCall(const ZenkUserCallMethod& request,
                                                     const std::vector<FormFileData>& files = {});

  using Friends = engine::Pending<PlayerFriendsResponse>;
  Friends fetchFriends(const std::string& accessToken, const std::string& pid);
  enum class FriendStep { Send, Accept, Cancel };
  Friends friendRequest(FriendStep step, const std::string& accessToken, const std::string& pidSender,
                        const std::string& pidReceiver);
  Friends removeFriend(const std::string& accessToken, const std::string& pidSelf, const std::string& pidToRemove);

 private:
  template <class Response>
  engine::Pending<Response> Call(const std::string& path, std::string json, std::vector<FormFileData> files = {});
  template <class Response>
  engine::Routine Await(std::string path, std::string json, std::vector<FormFileData> files,
                        engine::Pending<Response> result);
  void Complete(PlayerLoadResponse& reply);
  void Complete(PlayerFriendsResponse&) {}

  engine::Json playerData_;
};
