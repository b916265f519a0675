#include "localisation/QJLanguageSupport.h"

#include "engine/Entity.h"
#include "engine/Label.h"
#include "engine/Template.h"
#include "engine/Unicode.h"
#include "localisation/LanguageManager.h"
#include "localisation/QJLanguageManager.h"

COMPONENT(QJLanguageSupport)

void QJLanguageSupport::OnCreate() {
  QJLanguageManager::RefreshTMP().Add(this, &QJLanguageSupport::RefreshEvent);
  RefreshEvent(false);
}

void QJLanguageSupport::OnDestroy() { QJLanguageManager::RefreshTMP().Remove(this, &QJLanguageSupport::RefreshEvent); }

void QJLanguageSupport::UpdateTokenAndRefresh(const std::string& token, const TextArguments& arguments) {
  text_ = token;
  argaMapPersisted_ = arguments;
  RefreshEvent(false);
}

void QJLanguageSupport::SetArgument(const std::string& name, const std::string& value) {
  std::erase_if(argaMapPersisted_, [&](const auto& one) { return one.first == name; });
  argaMapPersisted_.emplace_back(name, value);
  RefreshEvent(false);
}

void QJLanguageSupport::SetLocaleKey(const std::string& key, const TextArguments& arguments) {
  if (!arguments.empty()) argaMapPersisted_ = arguments;
  if (key.empty()) return;
  bool isToken = QJLanguageManager::Instance().ContainsToken(key);
  if (!isToken) return Show(key, {});
  text_ = key;
  ShowTranslated(QJLanguageManager::Instance().GetText(key, arguments));
}

void QJLanguageSupport::UpdateTextAndRefresh(const std::string& text) { Show(text, {}); }

void QJLanguageSupport::RefreshEvent(bool async) {
  if (text_.empty()) return;
  if (!doTokenHunt_) return Show(text_, {});
  ShowTranslated(QJLanguageManager::Instance().GetTextWithFallback(text_, argaMapPersisted_));
}

// Runs as its language does, however long the names in it are. What has no translation may still be English.
void QJLanguageSupport::ShowTranslated(const std::string& text) {
  static const engine::Unicode::Pattern arabicLetters("\\p{Arabic}");
  const Languages language = QJLanguageManager::Instance().Language;
  Show(text, (language == Languages::ARABIC || language == Languages::URDU) && arabicLetters.IsIn(text));
}

void QJLanguageSupport::Show(const std::string& text, std::optional<bool> rightToLeft) {
  if (!txt_) txt_ = entity().Get<engine::Label>();
  if (!txt_) return;
  txt_->SetText(text);
  txt_->SetRightToLeft(rightToLeft);
}

QJLanguageSupport& QJLanguageSupport::Of(engine::Component& label) {
  return *label.entity().GetOrAdd<QJLanguageSupport>();
}

void InstallLabelTokens() {
  engine::Label::SetTokenHook([](engine::Label& label, const std::string& token) {
    LanguageManager::Instance();  // sets the language before the first label shows
    QJLanguageSupport::Of(label).UpdateTokenAndRefresh(token);
  });
}
