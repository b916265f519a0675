#pragma once
// The dark over a game that leaves only what matters to be seen.

#include <vector>

#include "engine/Image.h"

// A hole in it, round or with round corners, of the size of its rectangle. It closes in on its place, and then a hand
// may come.
class FtueMask : public engine::Component {
 public:
  float Corner() const { return corner_; }  // units, before it is scaled

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Routine Enter();

  engine::Ref<engine::Entity> m_handPointer;
  float m_scaleUpBy = 10, m_scaleDownTime = 0.5f, corner_ = 0;

  FIELDS(m_handPointer, m_scaleUpBy, m_scaleDownTime, corner_)
};

class DarkGround : public engine::Graphic {
 public:
  void Draw(engine::Painter& painter, const engine::Color& colour) override;

 private:
  std::vector<engine::Ref<FtueMask>> masks_;  // those that are active are holes

  FIELDS(masks_)
};

// A picture whose shape stays free.
class CutoutUIMask : public engine::Image {
 public:
  void Draw(engine::Painter&, const engine::Color&) override {}
};

// Dark ground with a hole of that shape, over something in the world.
class CutoutUI : public engine::Graphic {
 public:
  void Cutout();  // where that is now
  void Draw(engine::Painter& painter, const engine::Color& colour) override;

 private:
  engine::Ref<CutoutUIMask> cutoutObj_;
  engine::Ref<engine::Entity> worldPos_;
  engine::Sprite around_;  // what is dark within the picture's rectangle

  OPERATIONS(Cutout)
  FIELDS(cutoutObj_, worldPos_)
};
