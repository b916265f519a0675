#pragma once
// Leads a link that has opened the app to whoever has asked for its campaign.

#include <functional>

#include "sdk/QJObservable.h"

class URIHandler : public engine::System {
 public:
  using Parameters = QJObservable::LinkParameters;

  static URIHandler& getInstance() { return engine::The<URIHandler>(); }

  void registerPathPrefixAndCallback(const std::string& path, std::function<void(const Parameters&)> callback) {
    callbacks_[path] = std::move(callback);
  }
  // The link waits until it is led on; others that come meanwhile are dropped.
  void checkAndParseURIAppsFlyer(const Parameters& parameters);
  void checkAndParseURI();

 private:
  std::map<std::string, std::function<void(const Parameters&)>> callbacks_;
  Parameters waiting_;
};
