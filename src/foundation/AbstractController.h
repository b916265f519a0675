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
  static void Make();
  static std::string ShortName() { return engine::ShortTypeName(typeid(T)); }

  inline static T* instance_ = nullptr;
};

// Building a controller needs all that its members consist of, which is slow to compile. So large ones say behind their
// class that it is done elsewhere, `extern template void AbstractController<X>::Make();`, and do it in their source by
// the same line without `extern`. The creation hook sets instance_.
template <class T>
void AbstractController<T>::Make() {
  engine::Entity::Create(ShortName())->template Add<T>();
}
