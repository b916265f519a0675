#pragma once
// The popup scene's store of popups: those placed in it, the few that were loaded last, and idle message popups.

#include <unordered_map>
#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Template.h"

namespace engine {
class Camera;
}

class PopupPool : public engine::Component {
 public:
  using Popup = engine::Ref<engine::Entity>;

  static const engine::Ref<PopupPool>& Instance() { return instance_; }

  // Placed popups, by the hash of their names
  Popup TryGetPopup(int key) const;
  bool DeleteStaticPopup(const Popup& popup);

  // Loaded popups. A new one takes the place of the next that is neither shown nor waits, which is destroyed. When
  // there is none, it gets a place of its own until it hides.
  Popup TryGetDynamicPopup(int key) const;
  void AddDynamicPopup(int key, const Popup& popup);
  bool RemoveFromDynamicCache(const Popup& popup);
  void ClearDynamicCache();

  // Message popups; the one that came back last goes out first.
  static constexpr const char* GENERIC_POPUP = "generic_popup";  // their name in telemetry
  Popup TryGetGenericPopup();
  void PushBackToPool(const Popup& popup) { generic_popups_.push_back(popup); }

  // Cameras for previews, which popups show by a CameraImage
  void SetupRenderCamera(engine::Vec3 position);
  void StopRenderCamera();
  void SetupPerspectiveRenderCamera(engine::Vec3 position, engine::Turn rotation, bool isOrthographicCam,
                                    bool useLocalPosition);
  void StopPerspectiveRenderCamera();

  // Above all popups; the call comes while it still falls.
  engine::Ref<engine::Entity> ShowConfetti(bool burst, const engine::Callback<>& completeCb = {});

  engine::Ref<engine::Entity> HUDLayer;       // above the popups, where rewards fly
  engine::Ref<engine::Entity> VorlPassLayer;  // where tickets of the season pass begin to fly

 protected:
  void OnCreate() override;

 private:
  struct Slot {
    int key = 0;
    Popup popup;
  };
  inline static engine::Ref<PopupPool> instance_;

  std::vector<engine::Ref<engine::Entity>> popupParents_, popups_;
  std::unordered_map<int, Popup> placed_;
  engine::Template genericPopupRef_, confetti_, confettiBurst_;
  std::vector<Popup> generic_popups_;
  static constexpr std::size_t kSlots = 4;  // that stay
  std::vector<Slot> dynamic_popups_{kSlots};
  std::size_t keyIndex_ = 0;  // the slot filled last
  engine::Ref<engine::Camera> renderCamera_, perspectiveRenderCamera_;

  FIELDS(HUDLayer, VorlPassLayer, popupParents_, popups_, genericPopupRef_, confetti_, confettiBurst_, renderCamera_,
         perspectiveRenderCamera_)
};
