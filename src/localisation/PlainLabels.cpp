#include "localisation/PlainLabels.h"

#include "engine/Entity.h"
#include "engine/Label.h"
#include "engine/Template.h"
#include "engine/Unicode.h"
#include "localisation/LanguageConverter.h"

COMPONENT(UILocalizeText)
COMPONENT(SmartLanguage)
COMPONENT(hindiGlyph)

void UILocalizeText::OnCreate() {
  QJLanguageSupport::OnCreate();
  UpdateTokenAndRefresh(entity().Get<engine::Label>()->Text());
}

void SmartLanguage::OnStart() {
  label_ = entity().Get<engine::Label>();
  ApplyChanges();
}

void SmartLanguage::OnFrame() {
  if (label_->Text() != previousText_) ApplyChanges();
}

void SmartLanguage::ApplyChanges() {
  static const engine::Unicode::Pattern arabicLetters("\\p{Arabic}");
  previousText_ = label_->Text();
  const bool isArabic = changeLanguageSmartly_ && arabicLetters.IsIn(previousText_);
  label_->SetRightToLeft(isArabic ? std::optional(true) : std::nullopt);
}

void hindiGlyph::OnStart() { hindiText_->SetText(LanguageConverter::convert(hindiText_->Text(), "krutidev")); }
