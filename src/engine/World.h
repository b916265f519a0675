#pragma once
// Everything that lives, and the frame that moves it.

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

namespace engine {

// A part of the engine that does its share in every frame: input, layout, drawing, sound, files. An override calls none
// of these: they say that there is nothing to do in that stage of a frame, ever.
class System {
 public:
  virtual ~System() = default;
  virtual void Input() { isIdle_ = true; }      // before everything else
  virtual void Tween() { isIdle_ = true; }      // after the due routines
  virtual void LateFrame() { isIdle_ = true; }  // after OnLateFrame: scroll views, then layout
  virtual void Draw() { isIdle_ = true; }
  virtual void Farewell() {}                   // before destroyed objects run their last hooks
  virtual void FrameEnd() { isIdle_ = true; }  // after the destroyed objects are gone

 private:
  friend class World;
  bool isIdle_ = false;
};

struct WorldOptions {
  bool stepped = true;        // frames of one length, whatever the time of day
  std::string data;           // the folder of settings and files; none is kept without one
  std::uint64_t seed = 1;     // of the engine's one source of chance
  std::int64_t utcStart = 0;  // milliseconds since 1970 at the start of a stepped run; 0 takes the time of day
  // Of a stepped frame, 1/60 s; longer where nobody looks. Whole microseconds keep timers of any length in the right
  // frame; summed seconds drift.
  std::int64_t frameMicros = 16'667;
};

class World {
 public:
  explicit World(WorldOptions options = {});
  ~World();
  World(const World&) = delete;

  static World& Current();
  static bool Exists();

  // One whole frame. Stepped worlds move one length on, others by the time that has passed.
  void Frame();
  // As many frames as the seconds take.
  void Step(double seconds);

  void SetPaused(bool paused);  // away from the screen: OnPause
  void SetFocused(bool focused);
  bool IsFocused() const { return focused_; }
  // At the end of this frame: OnQuit, and HasQuit is true.
  void Quit() { quitting_ = true; }
  bool HasQuit() const { return hasQuit_; }

  const WorldOptions& Options() const { return options_; }
  void AddSystem(std::unique_ptr<System> system);
  template <class T>
  T* Find() const {
    if constexpr (std::is_base_of_v<System, T>)  // as a rule just that type, which is told faster
      for (const auto& one : systems_)
        if (const System& system = *one; typeid(system) == typeid(T)) return static_cast<T*>(one.get());
    for (const auto& one : systems_)
      if (T* found = dynamic_cast<T*>(one.get())) return found;
    return nullptr;
  }

  // Counts for tests and reports
  int LiveObjects() const;
  int RunningRoutines() const;

 private:
  friend struct WorldParts;
  enum Stage { kInput, kTween, kLateFrame, kDraw, kFrameEnd, kStages };

  template <void (System::*Work)()>
  void Run(Stage stage, const char* name);

  WorldOptions options_;
  std::unique_ptr<struct WorldParts> parts_;
  std::vector<std::unique_ptr<System>> systems_;
  std::vector<System*> busy_[kStages];  // those with something to do there
  bool inFrame_ = false, paused_ = false, focused_ = true, quitting_ = false, hasQuit_ = false;
};

// The engine's one source of chance.
namespace Random {
std::uint64_t Bits();
int Range(int from, int to);  // `to` excluded; `from` when the range is empty
float Value();                // 0 up to 1
void Seed(std::uint64_t seed);
}  // namespace Random

}  // namespace engine
