#pragma once
// A chest as it falls, shakes, springs open and shines. See assets/chests/Chest.xml.

#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Picture.h"

namespace engine {
class Animator;
class Image;
}  // namespace engine

// What belongs to a type of chest beside its contents.
struct ChestLook {
  const char* type;
  const char* folder;   // of the names of its pictures: "gold" for chests/gold-open
  engine::Color light;  // that of its bands
  const char *shakeSound, *openSound;

  static const ChestLook* Find(std::string_view chestType);  // null for a type that nobody has drawn
  engine::Sprite Picture(const char* lid = "closed") const;  // closed, ajar or open
  std::string NameToken() const;
};

class ChestPicture : public engine::Component {
 public:
  void Show(const ChestLook* look);  // nothing for null
  void Play(const char* state);      // Fall, Shake, Open, Deal
  void DimWhenDone();                // nothing is left in it

 private:
  engine::Ref<engine::Animator> animator_;
  engine::Ref<engine::Image> closed_, ajar_, open_;
  std::vector<engine::Ref<engine::Image>> lights_;

  FIELDS(animator_, closed_, ajar_, open_, lights_)
};
