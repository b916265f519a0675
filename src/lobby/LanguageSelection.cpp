#include "lobby/LanguageSelection.h"

#include "engine/Label.h"
#include "engine/Template.h"
#include "engine/Tween.h"
#include "foundation/ColorButton.h"
#include "foundation/Constants.h"
#include "foundation/DaruCache.h"
#include "foundation/FixedMap.h"
#include "foundation/SoundManager.h"
#include "lobby/LanguageController.h"
#include "localisation/LanguageManager.h"
#include "popups/PopupController.h"
#include "session/GameEventSystem.h"

COMPONENT(LanguageSign)
COMPONENT(LanguageSelectCard)
COMPONENT(LanguageSelectionPopup)
COMPONENT(LanguageSelectionLobbyPopup)

namespace {

// Raised whenever the choice at the first start is over.
constexpr const char* kLanguageSelected = "languageSelected";

// The one that is on; one always is.
Languages Selected(const engine::Ref<engine::ToggleGroup>& cards) {
  return static_cast<LanguageSelectCard&>(*cards->On()).Language();
}

std::string Phylum(Languages language) { return fmt::format("lang_{}", LanguageName(language)); }

struct Sign {
  const char* letter;
  ButtonColor color;
};
constexpr FixedMap<Languages, Sign, 14> kSigns{{{{Languages::ENGLISH, {"A", ButtonColor::Red}},
                                                 {Languages::SPANNISH, {"Ñ", ButtonColor::Yellow}},
                                                 {Languages::AMERICAN_SPANISH, {"¡!", ButtonColor::Green}},
                                                 {Languages::PORTUGESE, {"ã", ButtonColor::Blue}},
                                                 {Languages::URDU, {"ے", ButtonColor::Green}},
                                                 {Languages::BRAZIL_PORTUGESE, {"ç", ButtonColor::Yellow}},
                                                 {Languages::GERMAN, {"ß", ButtonColor::Red}},
                                                 {Languages::HINDI, {"ह", ButtonColor::Blue}},
                                                 {Languages::FRENCH, {"é", ButtonColor::Violet}},
                                                 {Languages::ARABIC, {"ع", ButtonColor::Green}},
                                                 {Languages::ITALIAN, {"ò", ButtonColor::Red}},
                                                 {Languages::BANGLA, {"ক", ButtonColor::Violet}},
                                                 {Languages::BAHASA, {"I", ButtonColor::Blue}},
                                                 {Languages::MALAY, {"M", ButtonColor::Yellow}}}}};

}  // namespace

// ---- Cards

void LanguageSign::OnCreate() {
  LanguageManager::OnLanguageSet().Add(this, &LanguageSign::Draw);
  Draw();
}

void LanguageSign::Show(Languages language) {
  language_ = language;
  Draw();
}

void LanguageSign::Draw() {
  const Languages shown = language_ == Languages::NONE ? LanguageManager::Instance().CurrentLanguage : language_;
  const Sign sign = kSigns.Get(shown, {"A", ButtonColor::Red});
  letter_->SetText(sign.letter);
  tile_->SetColor(sign.color);
}

void LanguageSelectCard::OnCreate() {
  Toggle::OnCreate();
  sign_->Show(language_);
}

// ---- In the settings

void LanguageSelectionPopup::OnPopupEnable() {
  const Languages current = LanguageManager::Instance().CurrentLanguage;
  for (const auto& card : languageCards_->entity().AllInChildren<LanguageSelectCard>())
    if (card->Language() == current) card->SetIsOnWithoutNotify(true);
}

void LanguageSelectionPopup::SelectLanguage(bool isSelected) {
  if (!isSelected) return;
  Telemetry::Open(fmt::format("language_{}", LanguageName(Selected(languageCards_))), 0);
  PlaySound(SOUNDS::CLICK_1);
}

void LanguageSelectionPopup::ConfirmChangeLanguage() {
  const Languages language = Selected(languageCards_);
  Telemetry::Count({"button", 1, "language", static_cast<int>(language), LanguageName(language)});
  PlaySound(SOUNDS::CLICK_2);
  LanguageManager::Instance().ChangeLanguage(language, true);
  PopupController::Instance().HidePopup(entity());
}

// ---- At the first start

void LanguageSelectionLobbyPopup::Show(engine::Callback<> onLanguageSelected) {
  onLanguageSelected_ = std::move(onLanguageSelected);
  entity().SetActive(true);
  content_->SetLocalScale(0.3f);
  engine::ScaleTo(content_, 1, 0.2f).Ease(engine::Ease::OutBack);
  LanguageController& languages = LanguageController::Instance();
  languages.SetDefaultLanguage();

  const auto cards = languageCards_->entity().AllInChildren<LanguageSelectCard>();
  for (const auto& card : cards) card->entity().SetActive(false);
  for (Languages language : languages.GetLanguagesOrder()) {
    auto card = std::ranges::find_if(cards, [=](const auto& one) { return one->Language() == language; });
    (*card)->entity().SetActive(true);
    (*card)->entity().MoveToLast();
  }
  After("timeout", Constants::LANGUAGE_SELECTION_TIMEOUT_DELAY, [this] { RemovePopup(); });
}

void LanguageSelectionLobbyPopup::SelectLanguage(bool isSelected) {
  if (!isSelected) return;
  const Languages language = Selected(languageCards_);
  LanguageController::CountWithDevice({"button", 1, "language_selection", Phylum(language)});
  PlaySound(SOUNDS::CLICK_2);
  LanguageManager::Instance().ChangeLanguage(language, true);
  Close();
  LanguageController::CountWithDevice({"popup", 1, "language_selection", "hide"});
}

void LanguageSelectionLobbyPopup::RemovePopup() {
  const auto stored = static_cast<Languages>(DaruCache::Language());
  LanguageController::CountWithDevice({"button", 1, "language_selection", Phylum(stored), "timeout"});
  Close();
}

void LanguageSelectionLobbyPopup::Close() {
  Cancel("timeout");
  GameEventSystem::Instance().TriggerEvent(kLanguageSelected);
  entity().SetActive(false);
  onLanguageSelected_();
}
