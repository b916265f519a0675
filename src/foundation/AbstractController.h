#pragma once
// The base of every long-lived piece of game logic: one instance for each class, made at its first use and kept across
// scenes until it is reset.

#include "engine/Component.h"
#include "engine/Entity.h"
#include "foundation/QJLogger.h"

template <class T>
class AbstractController : public engine::Component {
 public:
  static T& Instance() {
    if (!instance_) [[unlikely]]
      Make();
    return *instance_;
  }
  static bool HasInstance() { return instance_; }

  // The next use of Instance makes a fresh one. Overrides clear their own state and call this.
  virtual void Reset() {
    QJLogger::Log("Controller reset " + ShortName());
    CancelAll();
    StopAllRoutines();
    if (instance_) engine::Destroy(instance_->entity());
    instance_ = nullptr;
  }

 protected:
  // Set-up; runs inside the first use of Instance.
  virtual void Initialize() {}

  // Overrides of these two call the base.
  void OnCreate() override {
    if (instance_ && instance_ != this) {
      engine::Destroy(entity());
      return;
    }
    instance_ = static_cast<T*>(this);
    entity().Persist();
    Initialize();
  }
  void OnDestroy() override {
    QJLogger::Log("Controller Destroy : " + ShortName());
    if (instance_ == this) instance_ = nullptr;
  }

 private:
  // Apart, so that Instance is small enough to be inlined everywhere. The creation hook sets instance_.
  [[gnu::noinline]] static void Make() { engine::Entity::Create(ShortName())->template Add<T>(); }
  static std::string ShortName() { return engine::ShortTypeName(typeid(T)); }

  inline static T* instance_ = nullptr;
};
