#pragma once
// How many fragments of a thing the player has: "7 / 10", and "+15" of one that is his already. See
// assets/chests/FragmentBar.xml.

#include "engine/Component.h"
#include "engine/Math.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

class FragmentBar : public engine::Component {
 public:
  void Show(int now, int most);
  void ShowExtra(int now);
  void Count(int from, int to, int most);  // grows from the one to the other
  void CountExtra(int from, int to);

 private:
  void Paint(const char* sprite, const engine::Color& tint);
  void Fill(float part);
  void CountText(int from, int to, std::string pattern);

  engine::Ref<engine::Image> fill_;
  engine::Ref<engine::Label> text_;

  FIELDS(fill_, text_)
};
