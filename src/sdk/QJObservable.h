#pragma once
// Where the SDK tells what reached the app from outside: notifications, the token for them, and links.

#include <map>
#include <string>
#include <variant>

#include "engine/Event.h"
#include "engine/Json.h"
#include "engine/Service.h"

enum class QJObservableType {
  Login = 1,
  NetworkChange,
  PushNotif,
  LocalNotif,
  Downloader,
  ForceUpdate,
  Permission,
  Friends,
  WormHole,
  DeepLink
};

// Notifications that opened the app (Background) or came while it ran (Foreground). Data is JSON text.
struct PNBackgroundMsgCls {
  std::string data;
};
struct PNForegroundMsgStr {
  std::string data;
};
struct PNForegroundMsgToken {
  std::string token;
};
struct LNBackgroundMsgCls {
  std::string data;
};
struct LNForegroundMsgCls {
  engine::Json data;
};
using LinkParameters = std::map<std::string, std::string>;

class QJObservable : public engine::System {
 public:
  using Data = std::variant<PNBackgroundMsgCls, PNForegroundMsgStr, PNForegroundMsgToken, LNBackgroundMsgCls,
                            LNForegroundMsgCls, LinkParameters>;

  static QJObservable& Instance() { return engine::The<QJObservable>(); }

  // The listener is an operation of the owner that takes a `const QJObservable::Data&`; it is registered once.
  template <class O, class F>
  void RegisterListener(O* owner, F listener, QJObservableType type) {
    if (!IsListenerPresent(owner, listener, type)) listeners_[type].Add(owner, listener);
    if (const auto waiting = launchData_.extract(type)) ExecuteListener(waiting.mapped(), type);
  }
  template <class O, class F>
  bool IsListenerPresent(O* owner, F listener, QJObservableType type) {
    return listeners_[type].Has(owner, listener);
  }
  template <class O, class F>
  void UnregisterListener(O* owner, F listener, QJObservableType type) {
    listeners_[type].Remove(owner, listener);
  }
  void ExecuteListener(const Data& data, QJObservableType type) { listeners_[type].Raise(data); }
  // What has opened the app may come before anyone listens. Then the first listener gets it.
  void setLaunchData(const Data& data, QJObservableType type) {
    if (listeners_[type].IsEmpty()) launchData_[type] = data;
  }

 private:
  std::map<QJObservableType, engine::Event<const Data&>> listeners_;
  std::map<QJObservableType, Data> launchData_;
};
