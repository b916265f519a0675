#pragma once
// Short texts and bubbles on and around the board.

#include <map>
#include <string>
#include <vector>

#include "engine/SpriteView.h"

class Pawn;
namespace engine {
class Animator;
class CanvasGroup;
class Label;
}  // namespace engine

// On a label: puts sprites and names into its translated text.
class NotificationTextInitializer : public engine::Component {
 public:
  using Parameters = std::map<std::string, std::string>;

  void GenerateText(const Parameters& parameters);  // each for its %NAME%
  void GenerateTextKillMove(const Parameters& parameters) { GenerateText(parameters); }
  // The keys are replaced as they are; without a value its key stays.
  void GenerateTextSingle(const std::string& colorValue, const std::string& colorKeyString,
                          const std::string& valueString = "", const std::string& valueKeyString = "");
  void SetDefaultShow(int expValue);  // the sprite for %VALUE%

 protected:
  void OnStart() override;

 private:
  void Fill(const std::vector<std::pair<std::string, std::string>>& patterns);

  int indexToShow = -1;

  FIELDS(indexToShow)
};

// A notice in the middle of the board that goes by itself.
class BoardToastNotification : public engine::Component {
 public:
  void SetNotification(const std::string& token, const NotificationTextInitializer::Parameters& parameters = {});
  void Hide();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Ref<engine::Label> text_;
  engine::Ref<engine::CanvasGroup> task_;  // that lies below; it makes way

  FIELDS(text_, task_)
};

// Pops its object in each time that it is shown.
class CenterNotifTween : public engine::Component {
 protected:
  void OnEnable() override;
  void OnDisable() override;
};

// A bubble that shows with which dice a pawn reaches a cell. A touch on it plays them.
class HintTooltip : public engine::Component {
 public:
  void Initialize(const engine::Color& color, const engine::Ref<Pawn>& pawn);
  void SetTooltipColor(const engine::Color& color);
  void SetTooltipHint(int move1, int move2);  // 0 for none; with two zeros it stays as it is
  bool IsCurrentHintComposite() const { return isComposite_; }
  const engine::Ref<engine::Label>& HintText() const { return hintText; }  // to turn it upright

  void OnTap();
  static constexpr float GetTouchThreshold() { return 1.0583999f; }  // units around the middle
  float GetDistance(const engine::Vec3& position) const;             // across the board, whatever the depth

 private:
  void ChooseSprite();

  engine::Ref<Pawn> tooltipPawn;
  engine::Color tooltipColor;
  int move1_ = 0, move2_ = 0;
  bool isComposite_ = false;  // both dice together

  engine::Ref<engine::SpriteView> hintSprite;
  engine::Ref<engine::Label> hintText;
  engine::Sprite RedTooltipSingleContainer, GreenTooltipSingleContainer, BlueTooltipSingleContainer,
      YellowTooltipSingleContainer;
  engine::Sprite RedTooltipCompositeContainer, GreenTooltipCompositeContainer, BlueTooltipCompositeContainer,
      YellowTooltipCompositeContainer;

  FIELDS(hintSprite, hintText, RedTooltipSingleContainer, GreenTooltipSingleContainer, BlueTooltipSingleContainer,
         YellowTooltipSingleContainer, RedTooltipCompositeContainer, GreenTooltipCompositeContainer,
         BlueTooltipCompositeContainer, YellowTooltipCompositeContainer)
};

// Plays how a tip comes and goes.
class ToolTip : public engine::Component {
 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Ref<engine::Animator> toolTipAnim_;

  FIELDS(toolTipAnim_)
};

// The text of a tip on a result card.
class ToolTipInCard : public engine::Component {
 public:
  void SetLocaleKey(const std::string& locale_key);

 private:
  engine::Ref<engine::Label> Text;

  FIELDS(Text)
};

// Breathes, in time with all others.
class PulsatingAnimation : public engine::Component {
 protected:
  void OnFrame() override;

 private:
  float pulseSpeed = 1;  // ways from one size to the other a second
  float minScale = 0.8f, maxScale = 1.2f;

  FIELDS(pulseSpeed, minScale, maxScale)
};
