#pragma once
// The bonus of the day, which a film doubles before or after it is collected; without one, the time to the next. The
// fixed bonus and that of seven days have templates of their own.

#include "engine/Picture.h"
#include "minigames/DailyBonusRecords.h"
#include "popups/PopupBase.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

class DailyBonusProgressiveCard : public engine::Component {
 public:
  void Initialize(const ProgressiveDBDay& reward, int day, int currentDay, bool hasBonus);
  void SetDone();

 private:
  engine::Ref<engine::Label> Header;
  std::vector<engine::Ref<engine::Entity>> RewardObjs;  // coins, cash, experience
  engine::Ref<engine::Entity> Tick, GlowAnim;

  FIELDS(Header, RewardObjs, Tick, GlowAnim)
};

class DailybonusPopup : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  bool OnBack() override;
  void OnPopupEnable() override;
  void OnPopupDisable() override;

  // ---- Taps
  void OnCollectPressed();
  void OnDoubleUpPressed();
  void OnClosePressed();
  void OnHelpPressed();

 private:
  void Begin();
  void ChooseButtons();
  void ShowDays();
  void HopToDay();
  void Tick();
  void TellEngagement() const;
  void Collect(bool offersFilm);
  void ShowFilm();
  void FreeFilmButtons();
  void OnFilmPaid(bool error);
  void OnFilmClosed(bool error);

  engine::Ref<engine::Entity> ActiveLayer, InactiveLayer, ExtraLayer, DailyBonusBtnLayer, DailyBonus2BtnLayer;
  engine::Ref<engine::Button> DailyBonusBtn, CollectBtn, ExtraDoubleUpButton;
  engine::Ref<engine::Label> TimerText, RewardText, moreText_, extraText_;
  std::vector<engine::Ref<DailyBonusProgressiveCard>> DaysCards;  // none for the fixed bonus
  engine::Ref<engine::Entity> pawn_;                              // stands on the leaf of the day
  std::vector<engine::Ref<engine::Entity>> leaves_;

  bool hasBonus_ = false, isCollected_ = false, isFilmPaid_ = false;

  OPERATIONS(OnCollectPressed, OnDoubleUpPressed, OnClosePressed, OnHelpPressed)
  FIELDS(ActiveLayer, InactiveLayer, ExtraLayer, DailyBonusBtnLayer, DailyBonus2BtnLayer, DailyBonusBtn, CollectBtn,
         ExtraDoubleUpButton, TimerText, RewardText, moreText_, extraText_, DaysCards, pawn_, leaves_)
};

class DailyBonusHelpPopup : public PopupBase, public IPopupEnable {
 public:
  void OnPopupEnable() override;

 private:
  engine::Ref<engine::Label> FirstLine, LastLine;

  FIELDS(FirstLine, LastLine)
};
