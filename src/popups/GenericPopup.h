#pragma once
// The plainest message: a title, a text, and one or two buttons that only close it. Whoever needs one makes it from its
// template, Popups/Common/PlainPopup, and shows that; what has consequences is ActionShowGenericPopup's.

#include "popups/PopupBase.h"

namespace engine {
class Label;
}

class GenericPopup : public PopupBase {
 public:
  void Initialize(const std::string& header, const std::string& body, bool showBoth);  // ready texts

 private:
  void Close();

  engine::Ref<engine::Label> Header, Body;
  engine::Ref<engine::Entity> Primary, Secondary, Continue;

  OPERATIONS(Close)
  FIELDS(Header, Body, Primary, Secondary, Continue)
};
