#pragma once
// A plate with the time for which an offer still stands.

#include "engine/Component.h"

namespace engine {
class Label;
}

class OfferTimer : public engine::Component {
 public:
  // Shows it until that moment, in ms since 1970, and tells the end once.
  void RunTo(std::int64_t end, engine::Callback<> onEnd = {});
  void Hide();

 private:
  std::int64_t ShowLeft();  // in seconds

  engine::Ref<engine::Label> text_;
  std::string token_;  // of a sentence with the time as NUM; empty for the time alone
  std::int64_t end_ = 0;
  engine::Callback<> onEnd_;

  FIELDS(text_, token_)
};
