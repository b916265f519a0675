#pragma once
// The text engine of the labels: its own tables, and the event that makes every label show its text anew.

#include <map>
#include <string>

#include "engine/Event.h"
#include "foundation/AbstractController.h"
#include "localisation/TextTable.h"

// A part of a text in one script.
struct Phrase {
  std::string text;
  Languages language;  // that writes so; NONE for an amount in rupees
};

class QJLanguageManager : public AbstractController<QJLanguageManager> {
 public:
  void loadLocalizationTable(Languages language);
  void Reload();
  void updateAllTextBoxes();
  void UpdateAllFromEngine();

  // Language's table, then the texts added at run time in it and in English, else the token.
  std::string GetText(const std::string& token, const TextArguments& arguments = {});
  // The same, but before the token the default language's table.
  std::string GetTextWithFallback(const std::string& token, const TextArguments& arguments = {});
  std::string GetDefaultLanguageText(const std::string& token, const TextArguments& arguments = {});
  // In the tables that GetText looks into.
  bool ContainsToken(const std::string& token) const { return Find(token); }

  // ENGLISH for all that write with Latin letters. Hindi has no letters in Bangla texts.
  Languages whichLangIsThis(const std::string& word) const;
  std::vector<Phrase> GetSmartWords(const std::string& text) const;  // in their order, a blank between each two

  // True when labels may load fonts in the background.
  static engine::Event<bool>& RefreshTMP();

  Languages Language = Languages::ENGLISH;
  Languages DefaultLanguage = Languages::ENGLISH;

 protected:
  void Initialize() override;

 private:
  const std::string* Find(const std::string& token) const;

  std::map<Languages, TextTable> allTextTables_;
};
extern template void AbstractController<QJLanguageManager>::Make();
