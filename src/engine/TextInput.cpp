#include "engine/TextInput.h"

#include "engine/Label.h"
#include "engine/Template.h"
#include "engine/Time.h"
#include "engine/Unicode.h"

namespace engine {
namespace {
constexpr double kBlinkSeconds = 0.5;
}

COMPONENT(TextInput)

void TextInput::OnCreate() {
  Selectable::OnCreate();
  text_ = Allowed(text_);
  ShowText();
}

void TextInput::OnDisable() {
  EndFocus();
  Selectable::OnDisable();
}

bool TextInput::IsFocused() const { return Typeable::Focused() == AnyRef(this); }

void TextInput::Focus() {
  if (!IsActiveAndEnabled() || !IsInteractable()) return;
  focusTime_ = Time::Real();
  SetFocused(Ref<Typeable>(this));
  ShowText();
}

void TextInput::EndFocus() {
  if (IsFocused()) SetFocused(nullptr);
}

SelectionState TextInput::State() const {
  SelectionState state = Selectable::State();
  return state == SelectionState::Normal && IsFocused() ? SelectionState::Selected : state;
}

std::string TextInput::Allowed(std::string_view text) const {
  std::u32string points;
  for (char32_t one : Unicode::CodePoints(text)) {
    bool isDigit = one >= '0' && one <= '9';
    if (kind_ == TextKind::Number && !isDigit) continue;
    points += one < ' ' ? U' ' : one;
  }
  std::string allowed = Unicode::FromCodePoints(points);
  return characterLimit_ > 0 ? Unicode::CutUtf16(allowed, characterLimit_) : allowed;
}

void TextInput::SetText(std::string_view text) {
  std::string allowed = Allowed(text);
  if (allowed == text_) return;
  text_ = std::move(allowed);
  ShowText();
  valueChanged.Raise(text_);
}

void TextInput::OnText(const std::string& text) { SetText(text_ + text); }
void TextInput::OnErase() { SetText(Unicode::Cut(text_, std::max(Unicode::Length(text_) - 1, 0))); }

void TextInput::OnEnterKey() {
  EndFocus();
  submit.Raise(text_);
}

void TextInput::OnLateFrame() {
  Selectable::OnLateFrame();
  bool wanted = IsFocused() && std::fmod(Time::Real() - focusTime_, 2 * kBlinkSeconds) < kBlinkSeconds;
  if (wanted != caretShown_) ShowText();
}

// The caret is a character of the label, clear while it is away, so that the text stands still.
void TextInput::ShowText() {
  caretShown_ = IsFocused() && std::fmod(Time::Real() - focusTime_, 2 * kBlinkSeconds) < kBlinkSeconds;
  if (placeholder_) placeholder_->SetActive(text_.empty());
  if (!label_) return;
  std::string caret = !IsFocused() ? "" : caretShown_ ? "|" : "<color=#00000000>|</color>";
  label_->SetText(Label::Escape(text_) + caret);
}

}  // namespace engine
