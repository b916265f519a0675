#pragma once
// What adapts the interface and the board to screens of other shapes.

#include "engine/Component.h"
#include "engine/Math.h"

namespace engine {
class Camera;
}

// Beside the canvas of a scene. It settles how many units the screen is wide, for all overlay canvases; a canvas in the
// world it keeps spread before the main camera.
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
  static float GetCurrentDeviceResolution();  // units that the screen is wide

 protected:
  void OnCreate() override { Fit(); }
  void OnLateFrame() override { Fit(); }

 private:
  void Fit();
};

// Keeps its rectangle free of notches and, in the game, of the ad above it.
class NotchSafeArea : public engine::Component {
 public:
  void ForceReferesh();

 protected:
  void OnCreate() override { ForceReferesh(); }
  void OnStart() override { ForceReferesh(); }

 private:
  bool isGame_ = false;
  engine::Rect lastSafeArea_;

  FIELDS(isGame_)
};

// Remembers the scale that its object was designed with, whatever animations make of it.
class ComponentResolutionModifier : public engine::Component {
 public:
  engine::Vec3 GetInitialScaleOnAwake() const { return initialScaleOnAwake_; }
  float GetApplyScale() const { return std::min(initialScaleOnAwake_.x, initialScaleOnAwake_.y); }

 protected:
  void OnCreate() override;

 private:
  engine::Vec3 initialScaleOnAwake_{1, 1, 1};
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
