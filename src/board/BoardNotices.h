#pragma once
// Short texts and bubbles on the board.

#include <map>
#include <string>

#include "engine/SpriteView.h"
#include "localisation/TextTable.h"

class Pawn;
namespace engine {
class Label;
}

// On a label: fills "%NAME%" in its translated text, with a sprite for example.
class NotificationTextInitializer : public engine::Component {
 public:
  using Parameters = std::map<std::string, std::string>;
  void GenerateText(const Parameters& parameters);
};

// A notice in the middle of the board that goes by itself.
class BoardToastNotification : public engine::Component {
 public:
  void SetNotification(const std::string& token, const NotificationTextInitializer::Parameters& parameters = {});
  void Hide();

 private:
  engine::Ref<engine::Label> text_;

  FIELDS(text_)
};

// A bubble that shows with which dice a pawn reaches a cell. A touch on it plays them.
class HintTooltip : public engine::Component {
 public:
  void OnTap();

 private:
  engine::Ref<Pawn> tooltipPawn_;
  int move1_ = 0, move2_ = 0;
  bool isComposite_ = false;

  FIELDS()
};
