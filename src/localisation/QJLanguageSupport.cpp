#include "localisation/QJLanguageSupport.h"

#include "engine/Entity.h"
#include "engine/Label.h"
#include "engine/Template.h"
#include "localisation/LanguageManager.h"
#include "localisation/QJLanguageManager.h"

COMPONENT(QJLanguageSupport)

void QJLanguageSupport::OnCreate() {
  QJLanguageManager::RefreshTMP().Add(this, &QJLanguageSupport::RefreshEvent);
  RefreshEvent(false);
}

void QJLanguageSupport::OnDestroy() { QJLanguageManager::RefreshTMP().Remove(this, &QJLanguageSupport::RefreshEvent); }

void QJLanguageSupport::UpdateTokenAndRefresh(const std::string& token, const TextArguments& arguments,
                                              bool forceSmartCheckForLatin) {
  forceSmartCheckForLatin_ = forceSmartCheckForLatin;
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
  if (isToken) text_ = key;
  Show(isToken ? QJLanguageManager::Instance().GetText(key, arguments) : key);
}

void QJLanguageSupport::UpdateTextAndRefresh(const std::string& text) { Show(text); }

void QJLanguageSupport::RefreshEvent(bool async) {
  if (text_.empty()) return;
  QJLanguageManager& texts = QJLanguageManager::Instance();
  Show(doTokenHunt_ ? texts.GetTextWithFallback(text_, argaMapPersisted_) : text_);
}

void QJLanguageSupport::Show(const std::string& text) {
  if (!txt_) txt_ = entity().Get<engine::Label>();
  if (txt_) txt_->SetText(text);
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
