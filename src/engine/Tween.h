#pragma once
// Values that move over time.
//
//   Fade(entity(), 1, 0.3f).Ease(Ease::OutBack).OnComplete(this, [this] { ... });
//   Ref<Tween> hop = MoveLocal(pawn_, {0, 40}, 0.2f).BackAndForth(2);
//   Sequence().Append(ScaleTo(star_, 1.2f, 0.1f)).AppendInterval(1).Append(Fade(star_, 0, 0.3f)).Loop();
//
// A tween begins at the end of the statement that describes it; a description with a name begins where its scope ends.
// One without length and delay takes its end value and completes right there. Each ends with exactly one of OnComplete
// and OnKill: complete at its end or when told to jump there, else kill, also when its target is destroyed (then just
// before the farewells at the frame's end, so that its target can still be used). Tweens run on while their target is
// inactive.

#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "engine/Curve.h"
#include "engine/Event.h"
#include "engine/Math.h"
#include "engine/Object.h"

namespace engine {

class Path;
class Tween;
class TweenSystem;

// Any number or text; 5 and "5" are the same.
class TweenId {
 public:
  TweenId(std::string_view text) : text_(text) {}
  TweenId(const char* text) : text_(text) {}
  TweenId(const std::string& text) : text_(text) {}
  template <std::integral N>
  TweenId(N number) : text_(std::to_string(number)) {}
  bool operator==(const TweenId&) const = default;

 private:
  std::string text_;
};

namespace detail {

// Up to four numbers that change together.
struct Numbers {
  double all[4] = {};

  Numbers() = default;
  template <class N>
    requires std::is_arithmetic_v<N>
  Numbers(N n) : all{static_cast<double>(n)} {}
  Numbers(Vec2 v) : all{v.x, v.y} {}
  Numbers(Vec3 v) : all{v.x, v.y, v.z} {}
  Numbers(Color c) : all{c.r, c.g, c.b, c.a} {}

  template <class T>
  T To() const {
    auto n = [this](int i) { return static_cast<float>(all[i]); };
    if constexpr (std::is_integral_v<T>)
      return static_cast<T>(std::llround(all[0]));
    else if constexpr (std::is_arithmetic_v<T>)
      return static_cast<T>(all[0]);
    else if constexpr (std::is_same_v<T, Vec2>)
      return {n(0), n(1)};
    else if constexpr (std::is_same_v<T, Vec3>)
      return {n(0), n(1), n(2)};
    else
      return {n(0), n(1), n(2), n(3)};
  }
};

// What a tween changes, and how. `way` gives the value at a part of the time, from 0 to 1 and beyond where the easing
// goes there; without it the way is straight from where the value stands to `to`.
struct Motion {
  std::function<Numbers()> get;
  std::function<void(const Numbers&)> set;
  Numbers to;
  std::function<Numbers(float part)> way;
  Ease ease = Ease::OutSine;
  bool isRelative = false;  // `to` and `way` count from where the value stands
};

}  // namespace detail

// A tween that runs. Its Ref is false once it has ended.
class Tween final : public Object {
 public:
  ~Tween() override;

  void Kill();
  void Complete();  // jumps to its end; one that has none goes to the end of this round
  void Pause() { isPaused_ = true; }
  void Resume() { isPaused_ = false; }
  bool IsPaused() const { return isPaused_; }
  void SetSpeed(float factor) { speed_ = std::max(factor, 0.0f); }

  // Seconds without the delay; all rounds together, infinite for one without end.
  float Elapsed() const;
  float Duration() const;

  bool IsOf(const AnyRef& object) const { return target_.IsSet() && (target_ == object || entity_ == object); }
  bool IsOwnedBy(const detail::CallOwner& owner) const { return owner_.IsSameAs(owner); }
  bool Has(const TweenId& id) const { return id_ == id; }
  bool Moves() const;  // it, or a part of it, changes a value

 private:
  friend class NewTween;
  friend class Sequence;
  friend class TweenSystem;
  enum class State : std::uint8_t { Waiting, Running, Completed, Killed };
  struct Part;

  Tween();
  bool IsOver() const { return state_ >= State::Completed; }
  bool IsTargetGone() const { return target_.IsSet() && !target_; }
  bool HasLeft() const;                                              // it moves, and still can
  bool Any(const std::function<bool(const Tween&)>& matches) const;  // it or a part of it
  double Total() const;  // microseconds of delay and all rounds, as its surroundings see them

  void GoTo(double time);                   // forwards, with all notices
  void Seek(double time);                   // in any direction, values only
  void Show(double inRound, bool isQuiet);  // how things stand at a time of the present round
  void Rewind();
  void End(State how);
  void KillWhere(const std::function<bool(const Tween&)>& matches);
  template <class F>
  void Guard(const F& call);

  // As described. Times are in microseconds.
  AnyRef target_, entity_;
  detail::CallOwner owner_;
  std::optional<TweenId> id_;
  detail::Motion motion_;
  std::vector<Part> parts_;  // of a sequence, in the order of their beginning
  Curve curve_;
  double delay_ = 0, length_ = 0;
  int rounds_ = 1;  // -1 without end
  bool isBackAndForth_ = false, isUnscaled_ = false, isPart_ = false;
  float speed_ = 1;
  Callback<> onStart_, onComplete_, onKill_;
  Callback<float> onStep_;

  // As it runs
  State state_ = State::Waiting;
  bool isPaused_ = false, hasFrom_ = false, isJumping_ = false, hasFailed_ = false;
  double time_ = 0;  // since the end of the delay
  int round_ = 0;
  std::int64_t beganIn_ = 0;  // frame
  detail::Numbers from_;
};

// The description of a tween, which begins as this goes. Callbacks are written (this, function), where the function
// may be an operation of this, or as a function alone that belongs to nobody; of two for one notice the last counts.
class NewTween {
 public:
  static constexpr int kEndless = -1;

  NewTween(const NewTween&) = delete;
  ~NewTween();
  operator Ref<Tween>() { return Begin(); }

  NewTween&& Delay(float seconds);
  NewTween&& Ease(Curve curve);  // out-sine where nothing else is said
  NewTween&& Relative();         // the target value is added to the one at the start
  NewTween&& Unscaled();         // in real time
  NewTween&& Speed(float factor);
  NewTween&& Loop(int rounds = kEndless);          // each from the start again
  NewTween&& BackAndForth(int rounds = kEndless);  // there is one, back is another

  // What it can be cancelled by, besides its target
  NewTween&& Id(TweenId id);
  template <class O>
  NewTween&& Owner(O* owner) {
    Plan().owner_ = detail::CallOwner(owner, false);
    return std::move(*this);
  }

  template <class... C>
  NewTween&& OnStart(C... callback) {  // after the delay
    Plan().onStart_ = Callback<>(std::move(callback)...);
    return std::move(*this);
  }
  template <class... C>
  NewTween&& OnStep(C... callback) {  // each time that the value is set; may take the part of the time, 0 to 1
    Plan().onStep_ = Callback<float>(std::move(callback)...);
    return std::move(*this);
  }
  template <class... C>
  NewTween&& OnComplete(C... callback) {
    Plan().onComplete_ = Callback<>(std::move(callback)...);
    return std::move(*this);
  }
  template <class... C>
  NewTween&& OnKill(C... callback) {
    Plan().onKill_ = Callback<>(std::move(callback)...);
    return std::move(*this);
  }

  // For new kinds of tweens. The target may be none.
  NewTween(const AnyRef& target, float seconds, detail::Motion motion);
  // A call after some time, and whose it is.
  NewTween(float seconds, Callback<> call, detail::CallOwner owner);

 protected:
  friend class Sequence;
  Ref<Tween> Begin();
  Tween& Plan();  // throws once it has begun

  std::unique_ptr<Tween> tween_;
  Ref<Tween> begun_;
  int exceptions_;  // in flight as it was made: an unwound description begins nothing
};

// Several tweens as one. A part without a target left is killed alone; with its last moving part the sequence goes.
// On its way back it only moves values: parts tell nothing and calls are left out. A part ends once in each round.
class Sequence : public NewTween {
 public:
  Sequence();
  explicit Sequence(const AnyRef& target);

  Sequence&& Append(NewTween&& tween);  // after all that is there
  Sequence&& Join(NewTween&& tween);    // together with the one added last
  Sequence&& Insert(float seconds, NewTween&& tween);
  Sequence&& AppendInterval(float seconds);
  template <class... C>
  Sequence&& AppendCall(C... callback) {
    return Append(NewTween(AnyRef(), 0, {}).OnComplete(std::move(callback)...));
  }
  template <class... C>
  Sequence&& InsertCall(float seconds, C... callback) {
    return Insert(seconds, NewTween(AnyRef(), 0, {}).OnComplete(std::move(callback)...));
  }

 private:
  Sequence&& Add(double at, NewTween&& tween);
  double lastAt_ = 0;
};

// ---- What can move. A target is an entity or any component of it.

// Places: in the world, in the parent, from the anchors
NewTween Move(const AnyRef& target, Vec3 to, float seconds);
NewTween MoveX(const AnyRef& target, float to, float seconds);
NewTween MoveY(const AnyRef& target, float to, float seconds);
NewTween MoveLocal(const AnyRef& target, Vec3 to, float seconds);
NewTween MoveLocalX(const AnyRef& target, float to, float seconds);
NewTween MoveLocalY(const AnyRef& target, float to, float seconds);
NewTween MoveAnchored(const AnyRef& target, Vec2 to, float seconds);
NewTween MoveAnchoredX(const AnyRef& target, float to, float seconds);
NewTween MoveAnchoredY(const AnyRef& target, float to, float seconds);
// When relative, the path counts from where the target stands.
NewTween MoveAlong(const AnyRef& target, Path path, float seconds);
NewTween MoveLocalAlong(const AnyRef& target, Path path, float seconds);

// In the parent, in degrees; more than a full turn is turned in full.
NewTween Rotate(const AnyRef& target, Vec3 to, float seconds);
NewTween Rotate(const AnyRef& target, float toZ, float seconds);
NewTween ScaleTo(const AnyRef& target, Vec3 to, float seconds);
NewTween ScaleTo(const AnyRef& target, float to, float seconds);
NewTween ScaleX(const AnyRef& target, float to, float seconds);
NewTween ScaleY(const AnyRef& target, float to, float seconds);
NewTween Resize(const AnyRef& target, Vec2 to, float seconds);

// Of the given graphic or group; of an entity its group, or else its graphic.
NewTween Fade(const AnyRef& target, float toAlpha, float seconds);
NewTween Tint(const AnyRef& target, Color to, float seconds);

// Away from its place and back, dying down. `perSecond` swings; `spread` is how far, in degrees, each may leave the
// line of the one before.
NewTween Shake(const AnyRef& target, float seconds, float strength, int perSecond = 10, float spread = 90);
// The same in one direction; `elasticity` is how much of the push comes back beyond the start.
NewTween Punch(const AnyRef& target, Vec3 push, float seconds, int perSecond = 10, float elasticity = 1);
NewTween PunchScale(const AnyRef& target, Vec3 push, float seconds, int perSecond = 10, float elasticity = 1);

// Any property: Change(bar_, &Image::Fill, &Image::SetFill, 1, 0.5f)
template <class O, class G, class T, class S, class R, class A, class V>
NewTween Change(const Ref<O>& object, T (G::*get)() const, R (S::*set)(A), V to, float seconds) {
  using Number = std::remove_cvref_t<T>;
  O* held = &*object;
  return NewTween(object, seconds,
                  {.get = [held, get] { return detail::Numbers((held->*get)()); },
                   .set = [held, set](const detail::Numbers& now) { (held->*set)(now.To<Number>()); },
                   .to = detail::Numbers(static_cast<Number>(to))});
}

// Any number, told to a function from the start on. It ends with its owner: an engine object or a step.
NewTween Value(const AnyRef& owner, double from, double to, float seconds, Callback<double> tell);
template <class O, class F>
NewTween Value(O* owner, double from, double to, float seconds, F tell) {
  if constexpr (std::is_convertible_v<O*, const Object*>) {
    return Value(AnyRef(owner), from, to, seconds, Callback<double>(owner, std::move(tell)));
  } else {
    return Value(AnyRef(), from, to, seconds, Callback<double>(owner, std::move(tell)));
  }
}

// A call after some real seconds, in the next frame at the earliest. Its owner is that of the callback.
inline NewTween DelayedCall(float seconds, Callback<> call) { return {seconds, std::move(call), {}}; }
template <class O, class F>
NewTween DelayedCall(float seconds, O* owner, F call) {
  return {seconds, Callback<>(owner, std::move(call)), detail::CallOwner(owner, false)};
}

namespace Tweens {

// What a kill callback starts lives on, also when everything is killed. An object is a tween, an entity (with its
// components) or one component; none is fine.
void Kill(const AnyRef& object);
void KillId(const TweenId& id);
void KillAll();
void KillOwnedBy(const detail::CallOwner& owner);
template <class O>
void KillOwner(O* owner) {
  KillOwnedBy(detail::CallOwner(owner, false));
}
void Complete(const AnyRef& object);  // jump to the end

bool IsTweened(const AnyRef& object);
bool IsAnyRunning();  // changes something; delayed calls and paused tweens don't
int Count();          // with delayed calls

}  // namespace Tweens

}  // namespace engine
