#pragma once
// How the deals of the store work.

#include "popups/PopupBase.h"

namespace engine {
class Label;
}

class DailyDealsInfo : public PopupBase, public IPopupEnable {
 public:
  void OnPopupEnable() override;

 private:
  engine::Ref<engine::Label> hours_;

  FIELDS(hours_)
};
