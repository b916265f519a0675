#pragma once
// Canvases carry the interface. There are two spaces: overlay canvases share one, in screen units; the board, its
// camera and the canvases of that camera share the other. ToScreen and FromScreen lead across.

#include <vector>

#include "engine/Component.h"
#include "engine/Entity.h"

namespace engine {

class Painter;

enum class Space : std::uint8_t { Overlay, World };

// Layers sort what is in the world before its order does. They have names; "Default" is always there.
class Layer {
 public:
  // From the back to the front.
  static void Declare(std::vector<std::string> names);
  static Layer Named(std::string_view name);  // throws when it was not declared
  auto operator<=>(const Layer&) const = default;

 private:
  int place_ = 0;  // above Default
};
template <>
struct detail::TypeMaker<Layer> {
  static const Type* Get();
};

// The root of an interface. An overlay canvas always has the size of the screen. Of two canvases the one with the
// higher order is drawn above and takes touches first; with equal orders the later one in the hierarchy. A canvas
// inside another one that has an order of its own leaves the order around it.
class Canvas : public Component {
 public:
  Canvas() : Component(Role::Canvas) {}
  int Order() const { return order_; }
  void SetOrder(int order) { order_ = order; }
  // Of a world canvas, among the sprites.
  Layer InLayer() const { return layer_; }
  void SetLayer(Layer layer) { layer_ = layer; }
  // That of the outermost canvas around it.
  Space InSpace() const;
  // Drawn by itself, not as a part of the canvas around it.
  bool StandsAlone() const;
  // Those that stand alone, in the order of drawing, from the back to the front; world canvases first.
  static std::vector<Canvas*> All();

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnLateFrame() override;

 private:
  Space space_ = Space::Overlay;
  int order_ = 0;
  Layer layer_;

  FIELDS(space_, order_, layer_)
};

// Fades and blocks all below it. A group at alpha 0 stays active: everything in it runs on.
class CanvasGroup : public Component {
 public:
  CanvasGroup() : Component(Role::Group) {}
  float Alpha() const { return alpha_; }
  void SetAlpha(float alpha) { alpha_ = alpha; }
  bool IsInteractable() const { return interactable_; }
  void SetInteractable(bool value) { interactable_ = value; }
  bool TakesTouches() const { return takesTouches_; }
  void SetTakesTouches(bool value) { takesTouches_ = value; }

 private:
  float alpha_ = 1;
  bool interactable_ = true;  // buttons and the like below it react
  bool takesTouches_ = true;  // touches stop here instead of going through
  bool ignoreParents_ = false;
  friend struct GroupState;

  FIELDS(alpha_, interactable_, takesTouches_, ignoreParents_)
};

// What the groups above something come to.
struct GroupState {
  float alpha = 1;
  bool interactable = true, takesTouches = true;
  static GroupState Of(const Entity& entity);
  GroupState Below(const CanvasGroup& group) const;
};

// The base of everything that is drawn: images, labels, sprites.
class Graphic : public Component {
 public:
  Graphic() : Component(Role::Graphic) {}

  Color Tint() const { return tint_; }
  void SetTint(Color tint) { tint_ = tint; }
  float Alpha() const { return tint_.a; }
  void SetAlpha(float alpha) { tint_.a = alpha; }
  bool TakesTouches() const { return takesTouches_; }
  void SetTakesTouches(bool value) { takesTouches_ = value; }

  // A second colour that fades over the first; buttons show their state with it.
  Color Shade() const { return shade_; }
  void SetShade(Color shade) { shade_ = shade; }

  // The size that it would like to have, for layouts.
  virtual Vec2 PreferredSize() { return {}; }
  // In its own space, where the entity's matrix leads out of. `colour` is tint, shade and groups together.
  virtual void Draw(Painter& painter, const Color& colour) {}
  // It draws in places of the whole space instead of its own.
  virtual bool DrawsInWorld() const { return false; }
  // Where it stands among the others in the world; on a canvas the hierarchy decides.
  virtual Layer InLayer() const { return {}; }
  virtual int Order() const { return 0; }

 private:
  Color tint_;
  bool takesTouches_ = true;
  Color shade_;

  FIELDS(tint_, takesTouches_)
};

// Nothing outside the rectangle of its entity is drawn, nor touched, of what lies below that.
class Mask : public Component {
 public:
  Mask() : Component(Role::Mask) {}
};

// From an entity's place to the screen and back. `depth` is the z that the result gets.
Vec2 ToScreen(const Entity& entity, Vec3 worldPosition);
Vec3 FromScreen(const Entity& entity, Vec2 screen, float depth = 0);

}  // namespace engine

ENUM_WORDS(engine::Space, "overlay", "world")
