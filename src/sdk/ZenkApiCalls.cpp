#include "sdk/ZenkApiCalls.h"

#include "engine/Device.h"
#include "engine/Service.h"
#include "foundation/Identity.h"
#include "sdk/ConfigFile.h"
#include "sdk/DADUR.h"
#include "sdk/QJException.h"
#include "sdk/QJUserEngagmentMgr.h"

AuditInfo AuditInfo::OfThisDevice(const std::string& phoneNo, const std::string& PNToken) {
  const engine::DeviceInfo& device = engine::The<engine::Device>().Info();
  AuditInfo info;
  info.lastLoadOS = device.osVersion.substr(0, device.osVersion.find(' '));
  info.lastLoadDevice = device.model;
  info.lastLoadAppVersion = DADUR::GetAppVersion();
  info.installOs = Utils::GetInstallOs();
  info.phoneNo = phoneNo;
  info.PNToken = PNToken;
  info.sessionId = DADUR::GetSessionId();
  try {
    info.userEngagementId = QJUserEngagmentMgr::GetInstance().GetUserEngagementID();
  } catch (const QJException&) {  // it is not known without the service
  }
  return info;
}

template <class Response>
engine::Pending<Response> ZenkApiCalls::Call(const std::string& path, std::string json,
                                             std::vector<FormFileData> files) {
  engine::Pending<Response> result;
  Start(Await(path, std::move(json), std::move(files), result));
  return result;
}

template <class Response>
engine::Routine ZenkApiCalls::Await(std::string path, std::string json, std::vector<FormFileData> files,
                                    engine::Pending<Response> result) {
  try {
    const std::string url = ConfigFile::getInstance().Value("QJ_Zenk", "CurrentServerDetails") + path;
    const engine::HttpReply reply = co_await HttpUtils::sendPostRequest(url, json, files);
    Response response;
    engine::FromJson(response, engine::Json::Parse(HttpUtils::TextOf(reply, url)));
    Complete(response);
    result.Finish(std::move(response));
  } catch (...) {
    result.Fail(std::current_exception());
  }
}

void ZenkApiCalls::Complete(PlayerLoadResponse& reply) {
  if (reply.data.IsObject() && reply.data.Size() > 0)
    playerData_ = reply.data;
  else
    reply.data = playerData_;
}

engine::Pending<PlayerLoadResponse> ZenkApiCalls::zenkMethodCall(const ZenkUserCallMethod& request,
                                                                 const std::vector<FormFileData>& files) {
  return Call<PlayerLoadResponse>("/methodCall", engine::ToJson(request), files);
}

ZenkApiCalls::Friends ZenkApiCalls::fetchFriends(const std::string& accessToken, const std::string& pid) {
  return Call<PlayerFriendsResponse>("/fetchFriends", engine::ToJson(ZenkFetchFriends{pid, accessToken}));
}

ZenkApiCalls::Friends ZenkApiCalls::friendRequest(FriendStep step, const std::string& accessToken,
                                                  const std::string& pidSender, const std::string& pidReceiver) {
  static constexpr const char* kPaths[] = {"/sendFriendRequest", "/acceptFriendRequest", "/cancelFriendRequest"};
  return Call<PlayerFriendsResponse>(kPaths[static_cast<std::size_t>(step)],
                                     engine::ToJson(ZenkFriendRequest{pidSender, pidReceiver, accessToken}));
}

ZenkApiCalls::Friends ZenkApiCalls::removeFriend(const std::string& accessToken, const std::string& pidSelf,
                                                 const std::string& pidToRemove) {
  return Call<PlayerFriendsResponse>("/removeFriend",
                                     engine::ToJson(ZenkRemoveFriend{pidSelf, pidToRemove, accessToken}));
}
