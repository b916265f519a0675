#include "engine/Curve.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {
namespace {

constexpr float kPi = 3.14159265f;
constexpr float kOvershoot = 1.70158f;  // a tenth beyond the end

float InSine(float t) { return 1 - std::cos(t * kPi / 2); }
float InQuad(float t) { return t * t; }
float InCubic(float t) { return t * t * t; }
float InExpo(float t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); }
float InCirc(float t) { return 1 - std::sqrt(std::max(1 - t * t, 0.0f)); }
template <int kPercent = 100>
float InBack(float t) {
  constexpr float s = kOvershoot * kPercent / 100;
  return t * t * ((s + 1) * t - s);
}
float Linear(float t) { return t; }
float OutElastic(float t) { return 1 + std::exp2(-10 * t) * std::sin((t * 10 - 0.75f) * 2 * kPi / 3); }

template <float (*In)(float)>
float Out(float t) {
  return 1 - In(1 - t);
}
template <float (*In)(float)>
float InOut(float t) {
  return t < 0.5f ? In(2 * t) / 2 : 1 - In(2 - 2 * t) / 2;
}

// In the order of the enum.
constexpr float (*kEasings[])(float) = {Linear,
                                        InSine,
                                        Out<InSine>,
                                        InOut<InSine>,
                                        InQuad,
                                        Out<InQuad>,
                                        InOut<InQuad>,
                                        InCubic,
                                        Out<InCubic>,
                                        InOut<InCubic>,
                                        InExpo,
                                        Out<InExpo>,
                                        InOut<InExpo>,
                                        InCirc,
                                        Out<InCirc>,
                                        InOut<InCirc>,
                                        InBack<>,
                                        Out<InBack<>>,
                                        InOut<InBack<153>>,
                                        OutElastic};

// Flat where the values turn, so that nothing shoots over a key.
void SmoothSlopes(std::vector<Curve::Key>& keys) {
  auto steepness = [&](std::size_t i) {
    return (keys[i + 1].value - keys[i].value) / std::max(keys[i + 1].time - keys[i].time, 1e-6f);
  };
  for (std::size_t i = 0; i < keys.size(); ++i) {
    float slope = 0;
    if (keys.size() > 1 && (i == 0 || i + 1 == keys.size())) {
      slope = steepness(i == 0 ? 0 : i - 1);
    } else if (keys.size() > 1) {
      float before = steepness(i - 1), after = steepness(i);
      if (before * after > 0) slope = 2 * before * after / (before + after);
    }
    keys[i].in = keys[i].out = slope;
  }
}

std::vector<float> ReadNumbers(std::string_view text) {
  std::vector<float> all;
  while (true) {
    float value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || !std::isfinite(value)) return {};
    all.push_back(value);
    text.remove_prefix(static_cast<std::size_t>(end - text.data()));
    if (text.empty()) return all;
    if (text[0] != ':') return {};
    text.remove_prefix(1);
  }
}

}  // namespace

Curve::Curve(std::vector<Key> keys, bool hasSlopes) {
  if (keys.empty()) return;
  if (!hasSlopes) SmoothSlopes(keys);
  keys_ = std::make_shared<const std::vector<Key>>(std::move(keys));
}

float Curve::Length() const { return keys_ ? keys_->back().time : 1; }

float Curve::At(float time) const {
  if (!keys_) return time <= 0 ? 0 : time >= 1 ? 1 : kEasings[static_cast<int>(ease_)](time);
  const auto& keys = *keys_;
  auto after = std::upper_bound(keys.begin(), keys.end(), time, [](float at, const Key& one) { return at < one.time; });
  if (after == keys.begin()) return keys.front().value;
  if (after == keys.end()) return keys.back().value;
  const Key &a = after[-1], &b = *after;
  float width = b.time - a.time, t = (time - a.time) / width, u = 1 - t;
  return a.value * (1 + 2 * t) * u * u + b.value * (1 + 2 * u) * t * t + width * t * u * (a.out * u - b.in * t);
}

Curve Curve::Read(std::string_view text) {
  if (text.find(':') == text.npos) {
    const char* const* words = TypeOf<engine::Ease>()->words;
    for (int i = 0; words[i]; ++i)
      if (text == words[i]) return Curve(static_cast<engine::Ease>(i));
    throw std::runtime_error(fmt::format("\"{}\" is no easing", text));
  }
  std::vector<Key> keys;
  std::size_t slopes = 0;
  for (std::string_view rest = text; !rest.empty();) {
    auto end = std::min(rest.find(' '), rest.size());
    std::string_view one = rest.substr(0, end);
    rest.remove_prefix(std::min(end + 1, rest.size()));
    if (one.empty()) continue;
    auto numbers = ReadNumbers(one);
    bool isLater = keys.empty() || (!numbers.empty() && numbers[0] > keys.back().time);
    if ((numbers.size() != 2 && numbers.size() != 4) || !isLater)
      throw std::runtime_error(fmt::format("\"{}\" is no key of a curve, or out of order", one));
    slopes += numbers.size() == 4;
    numbers.resize(4);
    keys.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
  }
  if (slopes != 0 && slopes != keys.size()) throw std::runtime_error("either all keys have slopes or none has");
  return Curve(std::move(keys), slopes != 0);
}

const Type* detail::TypeMaker<Curve>::Get() {
  static constexpr Type type{
      .kind = Kind::Asset, .size = sizeof(Curve), .copy = Copy<Curve>, .load = [](void* value, std::string_view text) {
        *static_cast<Curve*>(value) = Curve::Read(text);
        return true;
      }};
  return &type;
}

}  // namespace engine
