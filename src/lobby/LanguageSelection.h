#pragma once
// Where the player chooses his language: in the settings, at his first start, and in the lobby when a step asks him.

#include "actions/IAction.h"
#include "engine/Event.h"
#include "engine/Toggle.h"
#include "localisation/TextTable.h"
#include "popups/PopupBase.h"

namespace engine {
class Label;
}
class ColorButton;

// A letter that is a language's own, on a tile of its colour.
class LanguageSign : public engine::Component {
 public:
  void Show(Languages language);  // else it follows the one in use

 protected:
  void OnCreate() override;

 private:
  void Draw();

  Languages language_ = Languages::NONE;
  engine::Ref<ColorButton> tile_;
  engine::Ref<engine::Label> letter_;

  FIELDS(tile_, letter_)
};

// One of the cards in assets/lobby/LanguageCards.xml. It tells the list around it of a tap.
class LanguageSelectCard : public engine::Toggle {
 public:
  Languages Language() const { return language_; }
  void OnClick(const engine::Touch& touch) override;

 protected:
  void OnCreate() override;

 private:
  Languages language_ = Languages::ENGLISH;
  engine::Ref<LanguageSign> sign_;

  FIELDS(language_, sign_)
};

// The list of the settings: a tap selects, the button below applies.
class LanguageSelectionPopup : public PopupBase, public IPopupEnable {
 public:
  void OnPopupEnable() override;
  void SelectLanguage(bool isSelected);
  void ConfirmChangeLanguage();

 private:
  engine::Ref<engine::ToggleGroup> languageCards_;

  OPERATIONS(SelectLanguage, ConfirmChangeLanguage)
  FIELDS(languageCards_)
};

// The list for a new player: a tap chooses at once, and who taps nothing keeps the language that suits his device.
class LanguageSelectionLobbyPopup : public engine::Component {
 public:
  void Show(engine::Callback<> onLanguageSelected);
  void SelectLanguage(bool isSelected);

 private:
  void RemovePopup();
  void Close();

  engine::Ref<engine::Entity> content_;
  engine::Ref<engine::ToggleGroup> languageCards_;
  engine::Callback<> onLanguageSelected_;

  OPERATIONS(SelectLanguage)
  FIELDS(content_, languageCards_)
};

// All languages over the lobby: a tap chooses at once. It lives until then.
class LanguageSelection : public engine::Component {
 public:
  void ScheduleTimeout(int seconds);  // then who has never chosen gets the language of the texts
  void SelectLanguage(bool isSelected);

 protected:
  void OnCreate() override;

 private:
  void SetDefaultLanguage();
  void selectLanguage(Languages language, bool isTimeOut);

  engine::Ref<engine::ToggleGroup> languageCards_;

  OPERATIONS(SelectLanguage)
  FIELDS(languageCards_)
};

// Only over the lobby; for other scenes there is nothing to show. Without a time it waits for ever.
namespace ShowLanguageSelectionAction {
ActionPtr Create(int timeout, const std::string& scene);
}
