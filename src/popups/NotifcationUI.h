#pragma once
// Popups that slide in with a piece of news, and what they are told.

#include "engine/Object.h"

namespace engine {
class Entity;
}

// Features derive their news from it.
struct NotifcationUIInfo {
  virtual ~NotifcationUIInfo() = default;
};

class INotifcationUI {
 public:
  virtual ~INotifcationUI() = default;
  virtual void SlideIn() = 0;
  virtual bool Initialize(const NotifcationUIInfo& info) = 0;     // false when there is nothing to tell any more
  virtual engine::Ref<engine::Entity> GetGameObject() const = 0;  // what the popup controller shows
};
