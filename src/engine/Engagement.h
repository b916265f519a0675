#pragma once
// The service that knows what players do and care for, and reaches them with campaigns.

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Analytics.h"

namespace engine {

class Engagement : public System {
 public:
  struct Configuration {
    std::string accountId, accountToken, accountRegion;
    bool isOptedOut = false, tellsNetwork = false, isPersonal = false, hasInbox = false;
    int debugLevel = 0;
  };
  using Properties = AnalyticsParameters;
  using Profile = std::map<std::string, std::string>;
  static std::unique_ptr<Engagement> Desktop();

  virtual void Start(const Configuration& configuration) = 0;
  virtual void Login(const Profile& identity) = 0;
  virtual std::string UserId() = 0;  // by which the service knows the player
  virtual void UpdateProfile(const Profile& profile) = 0;
  virtual void RecordEvent(const std::string& name, const Properties& properties) = 0;
  virtual void RecordCharge(const Properties& details, const std::vector<Properties>& items) = 0;  // he has paid
};

}  // namespace engine
