#pragma once
// Shows a token, or a text, in the current language on the label beside it.

#include <optional>
#include <string>

#include "engine/Align.h"
#include "engine/Component.h"
#include "localisation/TextTable.h"

namespace engine {
class Label;
}

// How a label writes one language. What is empty or 0 stays as the label has it.
//
//   <QJLanguageSupport scriptCustoms="Lang=GERMAN FSize=38; Lang=HINDI FontAsset=Old-Hindi Encoding=krutidev"/>
struct ScriptCustom {
  Languages Lang = Languages::ENGLISH;
  std::string FontAsset, Encoding;  // the encoding of a font older than Unicode, see LanguageConverter.h
  std::string FontPreset;           // the material of its letters, see TextTags.h
  bool AutoSize = false;
  float FSize = 0, LineSpacing = 0, WordSpacing = 0, CharacterSpacing = 0;
  std::optional<engine::Horizontal> Alignment;
  engine::Rect Margin;  // left, top, right, bottom

  FIELDS(Lang, FontAsset, Encoding, FontPreset, AutoSize, FSize, LineSpacing, WordSpacing, CharacterSpacing, Alignment,
         Margin)
};

class QJLanguageSupport : public engine::Component {
 public:
  // The last one lets each phrase of a Latin text wear its own preset as well, as texts of servers may hold any script.
  void UpdateTokenAndRefresh(const std::string& token, const TextArguments& arguments = {},
                             bool forceSmartCheckForLatin = false);
  void SetArgument(const std::string& name, const std::string& value);  // beside those that it has
  // A key that no table knows is shown as it is, and is not kept.
  void SetLocaleKey(const std::string& key, const TextArguments& arguments = {});
  // Shows a final text until the next refresh.
  void UpdateTextAndRefresh(const std::string& text);
  void RefreshEvent(bool async);

  // The component of a label; made when it has none yet.
  static QJLanguageSupport& Of(engine::Component& label);

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void ShowTranslated(const std::string& text);
  void Show(const std::string& text, std::optional<bool> rightToLeft);
  bool SmartScriptCheckF() const;  // whether each phrase wears the preset of its script, or all that of the language
  std::string smartApply(const std::string& text) const;
  const ScriptCustom* GetScriptCustomByLang(Languages language) const;  // null when the label stays as it is
  void ApplyScriptCustom(const ScriptCustom* preset);

  std::string text_;
  bool doTokenHunt_ = true;
  bool smartScriptCheck_ = false, forceSmartCheckForLatin_ = false;
  bool fallBackToScriptCustom_ = false;  // with phrases, the label wears the language's preset as well
  TextArguments argaMapPersisted_;
  engine::Ref<engine::Label> txt_;
  std::vector<ScriptCustom> scriptCustoms_;
  std::optional<ScriptCustom> own_;  // the label without them

  FIELDS(text_, doTokenHunt_, smartScriptCheck_, fallBackToScriptCustom_, scriptCustoms_)
};

// What a label says, in the language of now and in each that follows: Write(*keys_, "KEYS_LEFT", {{"NUM", 3}})
void Write(engine::Component& label, const std::string& token, const TextArguments& arguments = {});

// Labels of templates with a token get this component.
void InstallLabelTokens();
