#pragma once
// What tells the player that something happens: the busy gear, vibration, rolling numbers, a shared picture.

#include <cstdint>
#include <string>

#include "engine/Device.h"
#include "engine/Object.h"
#include "engine/Routine.h"

namespace engine {
class Entity;
class Label;
}  // namespace engine

namespace Utils {

// A turning gear in the middle of a rectangle. While it is there, the rectangle's button can't be pressed.
void ShowSpinner(const engine::Ref<engine::Entity>& parent, float size = 1);
// It hides by itself after that many seconds.
void ShowSpinner(const engine::Ref<engine::Entity>& parent, float deactivateTime, float size);
// Without `changeDisableState` the button stays blocked.
void HideSpinner(const engine::Ref<engine::Entity>& parent, bool changeDisableState = true);

// Only when the player has vibration switched on.
void VibrateDevice();
void VibrateDeviceForSecons(std::int64_t milliseconds);

void ShowToastMessage(const std::string& message);

// Rolls the number of a label, as GetLocaleNumber writes it. A negative duration chooses one: half a second for a
// change as large as the number was, none for a smaller one. Does nothing when `from` or `to` is -1.
void ScrollingNumberAction(const engine::Ref<engine::Label>& label, std::int64_t from, std::int64_t to,
                           float duration = -1, bool compressToK = false, int maxDecimalPoints = 2);

// The screen as this frame shows it, through the device's share sheet. To be started on a component.
engine::Routine TakeNdShareScreenShot(std::string shareText,
                                      engine::Callback<engine::ShareResult, const std::string&> callback,
                                      std::string fileName = "screenshot_1.png");

}  // namespace Utils
