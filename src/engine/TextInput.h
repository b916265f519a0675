#pragma once
#include "engine/Selectable.h"

namespace engine {

class Label;

enum class TextKind : std::uint8_t { Plain, Number };

// One line that the player writes. A touch begins it; Enter or a touch elsewhere ends it.
class TextInput : public Selectable, public Clickable, public Typeable {
 public:
  Event<const std::string&> valueChanged;
  Event<const std::string&> submit;  // Enter

  const std::string& Text() const { return text_; }
  void SetText(std::string_view text);  // cut to what may be typed
  // In UTF-16 units, which servers count; 0 for no limit.
  int CharacterLimit() const { return characterLimit_; }
  void SetCharacterLimit(int units) { characterLimit_ = units; }

  bool IsFocused() const;
  void Focus();
  void EndFocus();
  SelectionState State() const override;

  void OnClick(const Touch& touch) override { Focus(); }
  void OnText(const std::string& text) override;
  void OnErase() override;
  void OnEnterKey() override;
  void OnFocusLost() override { ShowText(); }

 protected:
  void OnCreate() override;
  void OnLateFrame() override;
  void OnDisable() override;

 private:
  std::string Allowed(std::string_view text) const;
  void ShowText();

  std::string text_;
  int characterLimit_ = 0;
  TextKind kind_ = TextKind::Plain;
  Ref<Label> label_;
  Ref<Entity> placeholder_;  // seen while there is no text
  bool caretShown_ = false;
  double focusTime_ = 0;

  FIELDS(text_, characterLimit_, kind_, label_, placeholder_, valueChanged, submit)
};

}  // namespace engine

ENUM_WORDS(engine::TextKind, "plain", "number")
