#pragma once
// What of the world is seen. It looks along z, so of two things the one with the smaller z is in front.

#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Painter.h"

namespace engine {

class Camera : public Component {
 public:
  // Half of the height that it sees, in units of the world. The middle is the place of its entity.
  float HalfHeight() const { return halfHeight_; }
  void SetHalfHeight(float units) { halfHeight_ = units; }
  // Of two cameras the one with the higher order draws over the other.
  int Order() const { return order_; }
  Color Background() const { return background_; }

  // An off-screen camera draws into a picture of that many pixels, which a CameraImage shows.
  Vec2 PictureSize() const { return picture_; }
  bool IsOffScreen() const { return picture_.x > 0 && picture_.y > 0; }
  const TexturePtr& Texture() const { return texture_; }
  void SetTexture(const TexturePtr& texture) { texture_ = texture; }  // by the renderer

  // In perspective what is nearer is larger. That holds for bodies (MeshView); what is flat is seen as before, and so
  // is all that stands in the plane of the camera.
  bool IsPerspective() const { return isPerspective_; }
  void SetPerspective(bool isOn) { isPerspective_ = isOn; }
  // Where in that plane a place is seen.
  Vec2 InPlane(Vec3 position) const;

  Vec2 ToScreen(Vec3 position) const;
  Vec2 FromScreen(Vec2 screen) const;

  // Those switched on, in the order of drawing.
  static std::vector<Camera*> All();
  // The first that draws to the screen; null when there is none.
  static Camera* Main();
  // The one whose picture is being drawn; null for canvases that lie over the screen.
  static const Camera* Drawing() { return drawing_; }
  static void SetDrawing(const Camera* camera) { drawing_ = camera; }  // by the renderer

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  float halfHeight_ = 5;
  int order_ = 0;
  Color background_{0, 0, 0, 0};
  Vec2 picture_;
  TexturePtr texture_;
  bool isPerspective_ = false;
  inline static const Camera* drawing_ = nullptr;

  FIELDS(halfHeight_, order_, background_, picture_)
};

}  // namespace engine
