#pragma once
// The screen as the interface sees it: in units of the overlay canvases, from its lower left corner.

#include "engine/Event.h"
#include "engine/Math.h"

namespace engine::Screen {

Vec2 Size();    // its width is the reference width
Vec2 Pixels();  // as the device counts them
float UnitsPerPixel();
Rect SafeArea();  // free of notches
float DotsPerInch();
int RefreshRate();

// How many units the screen is wide: 1280 until told otherwise.
void SetReferenceWidth(float units);
// By the window, and by tests that look at other shapes. An empty safe area takes the whole screen.
void SetPixels(Vec2 pixels, Rect safeAreaPixels = {});
void SetDevice(float dotsPerInch, int refreshRate);
Event<>& OnChange();  // size or safe area

// Whether the player reads from right to left. Overlay canvases are laid out so, but for what its template turns back
// with mirrored="false".
bool IsMirrored();
void SetMirrored(bool mirrored);

// The image of one camera or canvas is drawn in one frame of `interval`; everything else goes on in all.
void SetRenderInterval(int interval);
int RenderInterval();
// Frames a second of the app's loop. 0, as at first, follows the display; any other rate does not wait for it.
void SetFrameRate(int framesPerSecond);
int FrameRate();

}  // namespace engine::Screen
