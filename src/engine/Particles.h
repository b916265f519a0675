#pragma once
// Sparks, stars, confetti and trails.

#include <random>

#include "engine/SpriteView.h"

namespace engine {

// Sends out small pictures from the place of its entity, in the units of that. Ranges are "from,to"; what changes over
// a life is a list of values at equal distances, so sizes="0; 20; 0" grows and shrinks.
class Particles : public WorldGraphic {
 public:
  void Play();   // from the beginning; those that fly go on
  void Stop();   // sends out no more
  void Clear();  // and none fly
  void Emit(int count);
  bool IsAlive() const { return isPlaying_ || !flying_.empty(); }

  bool DrawsInWorld() const override { return !attached_; }
  void Draw(Painter& painter, const Color& colour) override;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnFrame() override;

 private:
  struct Particle {
    Vec2 at, speed;
    float age, life, angle, spin, scale;
  };
  float Between(Vec2 range);

  Sprite sprite_;
  bool playing_ = true;     // from its first moment on
  bool attached_ = false;   // what flies moves along with the entity
  float duration_ = 0;      // seconds; 0 never ends
  float rate_ = 0;          // a second
  int burst_ = 0;           // at once, at the beginning
  Vec2 life_{1, 1};         // seconds
  Vec2 speed_{100, 100};    // units a second
  Vec2 direction_{0, 360};  // degrees, counterclockwise from the right
  Vec2 spin_;               // degrees a second
  Vec2 gravity_;            // units a second, a second
  Vec2 area_;               // the size of the place where they begin
  Vec2 scale_{1, 1};
  std::vector<float> sizes_{20};
  std::vector<Color> colours_{Color()};

  bool isPlaying_ = false;
  float playedFor_ = 0, owed_ = 0;
  Vec2 before_;  // where it was in the last frame
  std::vector<Particle> flying_;
  std::minstd_rand chance_;  // its own, so that looks never change what happens in a game

  FIELDS(sprite_, playing_, attached_, duration_, rate_, burst_, life_, speed_, direction_, spin_, gravity_, area_,
         scale_, sizes_, colours_)
};

}  // namespace engine
