#pragma once

#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/input/Key.h"

/// `began` lasts one frame, and so do `ended` and `cancelled`, after which the touch is gone.
enum class TouchPhase { began, moved, stationary, ended, cancelled };

struct Touch {
  int finger = 0;
  Vec2 position;
  Vec2 delta;  ///< The movement since the last frame.
  TouchPhase phase = TouchPhase::began;
};

/// What the player is doing in this frame. Positions are pixels from the bottom left of the screen.
/// The mouse buttons are keys, from `Key::Mouse0` (left) and `Key::Mouse1` (right) on; the first
/// finger on a touch screen also works the pointer and the left button.
namespace Input {

/// `Key::None`, like any number that is no key, is never held, pressed or released.
bool IsHeld(Key key);
/// Went down in this frame.
bool WasPressed(Key key);
bool WasReleased(Key key);
/// The keys that went down in this frame, lowest number first.
std::vector<Key> PressedKeys();

Vec2 MousePosition();
/// 0.1 for each notch turned forward in this frame.
float Wheel();
/// In the order in which the fingers came down.
const std::vector<Touch>& Touches();
/// In g, along the screen's axes; zero without an accelerometer.
Vec3 Acceleration();

/// The characters typed in this frame, with key repeat. Backspace gives "\b" and Return "\n".
const std::string& TypedText();
std::string Clipboard();

// The one way in, for the window, the pilot and tests alike. Events wait for the next frame. A key or
// finger changes at most once a frame, so that the quickest tap is still seen as a press and a release.

void PostKey(Key key, bool down);
void PostPointer(Vec2 position);
void PostWheel(float notches);
void PostText(std::string text);
/// Takes `began`, `moved`, `ended` or `cancelled`.
void PostTouch(int finger, TouchPhase phase, Vec2 position);
void PostAcceleration(Vec3 acceleration);
/// Stands in for the system's clipboard from now on, which a run without a window does not have.
void PostClipboard(std::string text);

// For the frame loop.

/// Takes up the posted events.
void BeginFrame();
/// Forgets all that is held or waiting.
void Reset();

}  // namespace Input
