#pragma once
// What adapts the interface and the board to screens of other shapes.

#include "engine/Entity.h"
#include "engine/Math.h"

namespace engine {
class Camera;
}

// Beside the canvas of a scene. It settles how many units the screen is wide, for all overlay canvases, so those of one
// time agree; a canvas in the world it keeps spread before the main camera.
class CanvasScaleController : public engine::Component {
 public:
  // Shapes of screens; those of phones overlap.
  static bool IsTab4by3();
  static bool IsTab16by10();
  static bool Is16by9();
  static bool Is19By9();
  static bool Is20By9();
  static bool Is21By9();
  static float GetPixelMoveFactor();          // by how much further things move on tablets
  static float GetCurrentDeviceResolution();  // units that the screen is wide, unless it is matched

 protected:
  void OnCreate() override { Fit(); }
  void OnLateFrame() override { Fit(); }

 private:
  void Fit();
  float Width(float usual) const;

  float tabMatchWidthOrHeight_ = 0;  // on tablets, from 0 for the usual width to 1 for one unit a pixel

  FIELDS(tabMatchWidthOrHeight_)
};

// Keeps its rectangle free of notches and, in the game, of the ad above it.
class NotchSafeArea : public engine::Component {
 public:
  void ForceReferesh();
  static engine::Rect GetSafeArea();  // of the screen, in its units
  // What an object as high as the screen has, in its own units, for things in its middle.
  static float HeightIn(const engine::Entity& screen);

 protected:
  void OnCreate() override;
  void OnStart() override { ForceReferesh(); }

 private:
  bool isGame_ = false;
  engine::Rect lastSafeArea_;

  FIELDS(isGame_)
};

// Remembers how its object was designed, whatever animations make of it.
class ComponentResolutionModifier : public engine::Component {
 public:
  engine::Vec3 GetInitialScaleOnAwake() const { return initialScaleOnAwake_; }
  float GetApplyScale() const { return std::min(initialScaleOnAwake_.x, initialScaleOnAwake_.y); }
  const engine::RectPlace& InitialPlace() const { return initialPlace_; }

  // Aligns it with the screen. No shape of screen needs that today, and the status says so.
  void ReApplyScale();
  const std::string& UpdateGameObject() const { return updateGameObject_; }

  // What scales the canvas around an object; null outside of one.
  static engine::Ref<CanvasScaleController> GetReferenceCanvasScaler(const engine::Entity& object);

 protected:
  void OnCreate() override;

 private:
  engine::Vec3 initialScaleOnAwake_{1, 1, 1};
  engine::RectPlace initialPlace_;
  std::string updateGameObject_;
};

// The board's camera sees the same width of the world on every screen of a kind.
class CamResluHandler : public engine::Component {
 public:
  void ComputeResolution();
  void SetTab4By3UnitSize(float units);

 protected:
  void OnCreate() override;
  void OnStart() override;

 private:
  engine::Ref<engine::Camera> camera_;  // the one beside it where none is set
  float unitsSize_ = 1;                 // the width that is seen
  float tab4By3UnitSize_ = 16, tab16By10UnitSize_ = 14;

  FIELDS(camera_, unitsSize_, tab4By3UnitSize_, tab16By10UnitSize_)
};

// A camera that sees more of the world on a screen with more pixels.
class CameraProjectionHandler : public engine::Component {
 public:
  void UpdateProjectionSize();

 protected:
  void OnStart() override { UpdateProjectionSize(); }

 private:
  engine::Ref<engine::Camera> renderCam_;
  float units_ = 0.32f;  // half of the height that is seen, for each pixel of the screen's width

  FIELDS(renderCam_, units_)
};

// For windows of desktop systems, which are not switched: it goes at once, and its object with it.
class SwitchToFullScreen : public engine::Component {
 protected:
  void OnCreate() override;
};
