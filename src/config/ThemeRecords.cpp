#include "config/ThemeRecords.h"

void VorlPassAssetConfig::Initialize() const {
  using enum Languages;
  LanguageManager::AddEnglishLocalization(EnglishLocalization);
  LanguageManager::AddSpanishLocalization(SpanishLocalization);
  for (const auto& [texts, language] : {std::pair(&GermanLocalization, GERMAN),
                                        {&FrenchLocalization, FRENCH},
                                        {&ItalyLocalization, ITALIAN},
                                        {&ArabicLocalization, ARABIC},
                                        {&PortugeeseLocalization, BRAZIL_PORTUGESE},
                                        {&PortugeeseEULocalization, PORTUGESE},
                                        {&BanglaLocalisation, BANGLA},
                                        {&BahasaLocalisation, BAHASA},
                                        {&HindiLocalisation, HINDI},
                                        {&UrduLocalisation, URDU},
                                        {&MalayLocalisation, MALAY}})
    LanguageManager::AddLocalizationForLanguage(*texts, language);
}
