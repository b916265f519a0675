#pragma once
// Leads a link that opens the app to who has asked for its path, or for the campaign that it belongs to.

#include "sdk/QJObservable.h"

class URIHandler : public engine::System {
 public:
  static URIHandler& getInstance() { return engine::The<URIHandler>(); }

  // The last one for a path or campaign counts.
  void registerPathPrefixAndCallback(const std::string& path, engine::Callback<const LinkParameters&> callback) {
    pathPrefixCallbackMap_[path] = std::move(callback);
  }
  // Hears of links from the service of attribution as they come.
  template <class O, class F>
  void AddListener(O* owner, F listener) {
    QJObservable::Instance().RegisterListener(owner, listener, QJObservableType::DeepLink);
  }

  // A link from the service of attribution. One with a "campaign" and a "deep_link_value" waits for the next call, one
  // at a time.
  void checkAndParseURIAppsFlyer(const LinkParameters& qParams);
  // The link that waits, else the one that the player has come by. One whose campaign nobody knows waits on.
  void checkAndParseURI();

 private:
  void Call(const std::string& path, const LinkParameters& parameters) const;

  std::map<std::string, engine::Callback<const LinkParameters&>> pathPrefixCallbackMap_;
  LinkParameters queryParams_;  // of the link that waits
};
