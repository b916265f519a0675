#pragma once
// Where the SDK tells what reached the app from outside: notifications, and the token for them.

#include <map>
#include <string>
#include <variant>

#include "engine/Event.h"
#include "engine/Json.h"
#include "engine/Service.h"

enum class QJObservableType { PushNotif, LocalNotif };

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

class QJObservable : public engine::System {
 public:
  using Data = std::variant<PNBackgroundMsgCls, PNForegroundMsgStr, PNForegroundMsgToken, LNBackgroundMsgCls,
                            LNForegroundMsgCls>;

  static QJObservable& Instance() { return engine::The<QJObservable>(); }

  // The listener is an operation of the owner that takes a `const QJObservable::Data&`; it is registered once.
  template <class O, class F>
  void RegisterListener(O* owner, F listener, QJObservableType type) {
    if (!IsListenerPresent(owner, listener, type)) listeners_[type].Add(owner, listener);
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

 private:
  std::map<QJObservableType, engine::Event<const Data&>> listeners_;
};
