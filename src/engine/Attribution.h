#pragma once
// The service that knows what has brought the player to install the app: an advertisement, a link, another game.

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/Event.h"
#include "engine/World.h"

namespace engine {

class Attribution : public System {
 public:
  static std::unique_ptr<Attribution> Desktop();

  // With it begins the report of what advertisements earn. The key of the account belongs to the build for a device.
  virtual void Start(const std::string& appId) = 0;
  virtual void SetCustomerId(const std::string& pid) = 0;
  virtual std::string InstallationId() = 0;  // by which it knows this one, in every run

  using Values = std::vector<std::pair<std::string, std::string>>;
  virtual void LogEvent(const std::string& name, const Values& values) = 0;
  // What a network of advertisers has paid for one film, in dollars.
  virtual void LogAdRevenue(const std::string& network, double revenue, const Values& values) = 0;

  // What it tells of the installation and of the link that has opened the app, each with its failure. Data is JSON.
  Event<const std::string&> OnConversionData, OnConversionDataFail;
  Event<const std::string&> OnAppOpenAttribution, OnAppOpenAttributionFailure;
};

}  // namespace engine
