#pragma once
// How many fragments of a thing the player has: "7 / 10", and "+15" of one that is his already. Films count alike. See
// assets/inventory/FragmentBar.xml.

#include "engine/Component.h"
#include "engine/Math.h"
#include "foundation/Enums.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

class FragmentBar : public engine::Component {
 public:
  // How far he is with a pack. It hides where there is nothing to count, and tells whether it is shown.
  bool ShowPack(const std::string& viewName, InventoryCardType type);

  void Show(int now, int most);
  void ShowExtra(int now);
  void Count(int from, int to, int most, float pause = 0.6f);  // grows from the one to the other
  void CountExtra(int from, int to);

 private:
  void Paint(const char* sprite, const engine::Color& tint);
  void Fill(float part);
  void CountText(int from, int to, std::string pattern, float pause);

  engine::Ref<engine::Image> fill_, sign_;  // of films or fragments; may be none
  engine::Ref<engine::Label> text_;

  FIELDS(fill_, sign_, text_)
};
