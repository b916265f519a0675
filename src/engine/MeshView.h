#pragma once
// Small solid bodies, such as dice.

#include <memory>
#include <string_view>
#include <vector>

#include "engine/SpriteView.h"

namespace engine {

// A body by name: "board/die" is assets/board/die.obj. Of that format it reads v, vt, vn and f; faces are flat, convex
// and wind counterclockwise seen from outside, and z comes towards the viewer.
class Mesh {
 public:
  static Mesh Find(std::string_view name);  // none when missing; throws, with the line, when it can't be read
  static Mesh Read(std::string_view name, std::string_view text);

  explicit operator bool() const { return data_ != nullptr; }
  const std::vector<Vec3>& Points() const;  // in the space of the body
  std::vector<int> Triangles() const;       // three points each
  friend bool operator==(const Mesh&, const Mesh&) = default;

 private:
  friend class MeshView;
  struct Data;
  std::shared_ptr<const Data> data_;
};

template <>
struct detail::TypeMaker<Mesh> {
  static const Type* Get();
};

// Shows it as its entity is turned, lit from above. Its colours are those of the sprite, or plain tint.
class MeshView : public WorldGraphic {
 public:
  const Mesh& GetMesh() const { return mesh_; }
  void SetMesh(const Mesh& mesh) { mesh_ = mesh; }
  const Sprite& GetSprite() const { return sprite_; }
  void SetSprite(const Sprite& sprite) { sprite_ = sprite; }

  bool DrawsInWorld() const override { return true; }
  void Draw(Painter& painter, const Color& colour) override;

 private:
  Mesh mesh_;
  Sprite sprite_;

  FIELDS(mesh_, sprite_)
};

}  // namespace engine
