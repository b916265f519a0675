#pragma once
// What players do and who they are, for the engagement service, which reaches them with campaigns.

#include "engine/Engagement.h"
#include "sdk/BatchQueue.h"

class QJUserEngagmentMgr : public BatchQueue {
 public:
  using Properties = engine::Engagement::Properties;

  static QJUserEngagmentMgr& GetInstance();   // throws before the next one
  static void CreateUserEngagmentInstance();  // once; throws when its configuration is broken

  const std::string& GetUserEngagementID() const { return id_; }
  void SendImmediateEvent(const std::string& eventName, const Properties& properties = {});
  // By way of the studio's own server, which takes them in batches. From any thread.
  void SendEvent(const std::string& eventName, const Properties& properties = {});
  void AddOrUpdateUserProps(const engine::Engagement::Profile& playerIdentity);
  void RecordChargedEventWithDetailsAndItems(const Properties& chargeDetails, const std::vector<Properties>& items);

 protected:
  void OnStart() override;
  HttpUtils::Reply Post(const std::string& text) override;

 private:
  void StartService();
  void StartQueue();

  std::string id_;
};

// From any feature and at any time: without the service it is only logged.
namespace CleverTapUtils {

void sendCleverTapEvent(const std::string& eventName, const QJUserEngagmentMgr::Properties& cleverTapParams = {});
void UpdateProfile(const engine::Engagement::Profile& profile);

}  // namespace CleverTapUtils
