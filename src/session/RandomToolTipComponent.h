#pragma once
// Tips for players who have to wait, one after the other.

#include "engine/Component.h"

class QJLanguageSupport;

class RandomToolTipComponent : public engine::Component {
 public:
  void Init(const engine::Ref<QJLanguageSupport>& label) { message_ = label; }
  engine::Routine UpdateTipText();  // for whoever shows them to start and to stop

 private:
  engine::Ref<QJLanguageSupport> message_;

  FIELDS(message_)
};
