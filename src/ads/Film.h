#pragma once
// A film of the stand-in for advertisers. Who watches it to its end has earned what it pays. The back key closes it
// when its button does.

#include "engine/Component.h"
#include "engine/Event.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

class Film : public engine::Component {
 public:
  static engine::Ref<Film> Show(float seconds);

  engine::Event<> OnEnded;   // watched to the end; the close button waits for Reward or NoReward
  engine::Event<> OnClosed;  // by the player, at any time

  void ShowReward(bool isPaid);

 protected:
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  engine::Routine Run();
  void OnBack();
  void Close();

  engine::Ref<engine::Image> ring;
  engine::Ref<engine::Label> number;
  engine::Ref<engine::Entity> closeButton, tick;
  float seconds_ = 0;

  OPERATIONS(Close)
  FIELDS(ring, number, closeButton, tick)
};
