#pragma once
// How a value gets from 0 to 1. A field of this type is filled with a word ("out-back") or with keys
// ("0:0 0.5:1.2 1:1", time and value, or time:value:in:out with the slopes before and after).

#include <memory>
#include <string_view>
#include <vector>

#include "engine/Fields.h"

namespace engine {

enum class Ease : std::uint8_t {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InBack,
  OutBack,
  InOutBack,
  OutElastic
};

class Curve {
 public:
  struct Key {
    float time = 0, value = 0;
    float in = 0, out = 0;  // slopes, in value a second
  };

  Curve(Ease ease = Ease::Linear) : ease_(ease) {}
  // In the order of time. Without slopes the curve goes smoothly through all values and never beyond them.
  explicit Curve(std::vector<Key> keys, bool hasSlopes = false);
  static Curve Read(std::string_view text);  // throws when it is neither a word nor keys

  // Before the first key and after the last one it keeps their values.
  float At(float time) const;
  float Length() const;  // the time of the last key; 1 for an easing

 private:
  Ease ease_ = Ease::Linear;
  std::shared_ptr<const std::vector<Key>> keys_;
};

namespace detail {
template <>
struct TypeMaker<Curve> {
  static const Type* Get();
};
}  // namespace detail
}  // namespace engine

ENUM_WORDS(engine::Ease, "linear", "in-sine", "out-sine", "in-out-sine", "in-quad", "out-quad", "in-out-quad",
           "in-cubic", "out-cubic", "in-out-cubic", "in-expo", "out-expo", "in-out-expo", "in-circ", "out-circ",
           "in-out-circ", "in-back", "out-back", "in-out-back", "out-elastic")
