/*
 * Translates SDL events into the calls that post to Input. Open is for the start: it sets the
 * hints that keep mouse and touch apart and opens an accelerometer if there is one. Translate then
 * takes one event at a time and passes it to the helper for its kind; kinds it does not list are
 * ignored. Keys are matched by printed character first and by place second, while pointer and
 * finger positions go through Screen to become the game's coordinates. Nothing is stored here, so
 * the order of events is the order of the posts.
 */
#include "engine/input/SdlInput.h"

#include <SDL.h>

#include "engine/Engine.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"

namespace {

// `count` keys in a row from `first` match as many from `key`. The keypad run of 5 from the divide
// key also covers multiply, minus, plus and Enter, so both enumerations must keep that order.
struct KeyRun {
  SDL_Scancode first;
  Key key;
  int count = 1;
};

/// Keys that go by their place on the keyboard: runs that are in the same order on both sides.
constexpr KeyRun kKeysByPlace[] = {
    {SDL_SCANCODE_A, Key::A, 26},
    {SDL_SCANCODE_1, Key::Alpha1, 9},
    {SDL_SCANCODE_0, Key::Alpha0},
    {SDL_SCANCODE_LEFTBRACKET, Key::LeftBracket},
    {SDL_SCANCODE_RIGHTBRACKET, Key::RightBracket},
    {SDL_SCANCODE_APOSTROPHE, Key::Quote},
    {SDL_SCANCODE_GRAVE, Key::BackQuote},
    {SDL_SCANCODE_SEMICOLON, Key::Semicolon},
    {SDL_SCANCODE_COMMA, Key::Comma},
    {SDL_SCANCODE_PERIOD, Key::Period},
    {SDL_SCANCODE_PAUSE, Key::Pause},
    {SDL_SCANCODE_KP_0, Key::Keypad0},
    {SDL_SCANCODE_KP_1, Key::Keypad1, 9},
    {SDL_SCANCODE_KP_PERIOD, Key::KeypadPeriod},
    {SDL_SCANCODE_KP_DIVIDE, Key::KeypadDivide, 5},
    {SDL_SCANCODE_KP_EQUALS, Key::KeypadEquals},
    {SDL_SCANCODE_UP, Key::UpArrow},
    {SDL_SCANCODE_DOWN, Key::DownArrow},
    {SDL_SCANCODE_RIGHT, Key::RightArrow, 2},
    {SDL_SCANCODE_INSERT, Key::Insert, 2},
    {SDL_SCANCODE_END, Key::End},
    {SDL_SCANCODE_PAGEUP, Key::PageUp},
    {SDL_SCANCODE_PAGEDOWN, Key::PageDown},
    {SDL_SCANCODE_F1, Key::F1, 12},
    {SDL_SCANCODE_F13, Key::F13, 3},
    {SDL_SCANCODE_NUMLOCKCLEAR, Key::Numlock},
    {SDL_SCANCODE_CAPSLOCK, Key::CapsLock},
    {SDL_SCANCODE_SCROLLLOCK, Key::ScrollLock},
    {SDL_SCANCODE_LSHIFT, Key::LeftShift},
    {SDL_SCANCODE_RSHIFT, Key::RightShift},
    {SDL_SCANCODE_LCTRL, Key::LeftControl},
    {SDL_SCANCODE_RCTRL, Key::RightControl},
    {SDL_SCANCODE_LALT, Key::LeftAlt},
    {SDL_SCANCODE_RALT, Key::RightAlt},
    {SDL_SCANCODE_LGUI, Key::LeftCommand},
    {SDL_SCANCODE_RGUI, Key::RightCommand},
    {SDL_SCANCODE_PRINTSCREEN, Key::Print},
    {SDL_SCANCODE_APPLICATION, Key::Menu},
    {SDL_SCANCODE_AC_BACK, Key::Escape},
};

/// A key is the character printed on it. Where that is no ASCII (Cyrillic layouts) or hides a digit
/// (French ones), it is the key in the same place on an English keyboard.
Key ToKey(const SDL_Keysym& symbol) {
  // SDL numbers this row 1 to 9 and then 0, so the two comparisons cover all ten digits.
  const bool isDigitRow = symbol.scancode >= SDL_SCANCODE_1 && symbol.scancode <= SDL_SCANCODE_0;
  // Up to SDLK_DELETE, SDL's key codes are ASCII codes, and the cast relies on Key using the same
  // numbers.
  if (symbol.sym > 0 && symbol.sym <= SDLK_DELETE && !isDigitRow) return Key(symbol.sym);
  for (const KeyRun& run : kKeysByPlace) {
    // The third digit key is 2 steps into the run from SDL_SCANCODE_1, so it gives Key::Alpha1 +
    // 2. Keys before a run give a negative step.
    const int step = symbol.scancode - run.first;
    if (step >= 0 && step < run.count) return Key(int(run.key) + step);
  }
  return Key::None;
}

void TranslateKey(const SDL_KeyboardEvent& event) {
  const Key key = ToKey(event.keysym);
  const bool down = event.type == SDL_KEYDOWN;
  // A held key repeats its key-down event. Input wants only the real change, but the text below is
  // posted on each repeat, so holding Backspace goes on deleting.
  if (!event.repeat) Input::PostKey(key, down);
  // SDL sends no text event for Backspace or Return, so their characters are made here.
  if (down && key == Key::Backspace) Input::PostText("\b");
  if (down && (key == Key::Return || key == Key::KeypadEnter)) Input::PostText("\n");
}

void TranslateButton(const SDL_MouseButtonEvent& event) {
  // Indexed by SDL's button number, which starts at 1 with left, middle, right. Right is Mouse1
  // here and middle is Mouse2, hence the swap; buttons beyond the table are dropped.
  constexpr Key kButtons[] = {Key::None, Key::Mouse0, Key::Mouse2, Key::Mouse1, Key::Mouse3, Key::Mouse4};
  if (event.button < std::size(kButtons)) Input::PostKey(kButtons[event.button], event.state == SDL_PRESSED);
}

void TranslateFinger(const SDL_TouchFingerEvent& event, TouchPhase phase) {
  if (SDL_GetTouchDeviceType(event.touchId) != SDL_TOUCH_DEVICE_DIRECT) return;  // A touch pad is a mouse.
  int width = 0, height = 0;
  SDL_GetWindowSize(SDL_GetWindowFromID(event.windowID), &width, &height);
  // SDL gives finger positions as fractions of the window: 0.25 in a window 800 wide is 200.
  Input::PostTouch(int(event.fingerId), phase, Screen::FromWindowPoint({event.x * width, event.y * height}));
}

}  // namespace

void SdlInput::Open() {
  // Input makes a pointer of the first finger itself.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  // Nor may the mouse pose as a finger, for its buttons and movements are posted already.
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  // Without sensor support there is simply no accelerometer, and the acceleration stays zero.
  if (SDL_InitSubSystem(SDL_INIT_SENSOR) != 0) return;
  // Takes the first accelerometer that opens and leaves it open, since SDL sends updates only for
  // open sensors.
  for (int i = 0; i < SDL_NumSensors(); ++i)
    if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_ACCEL && SDL_SensorOpen(i)) return;
}

void SdlInput::Translate(const SDL_Event& event) {
  switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP: return TranslateKey(event.key);
    case SDL_TEXTINPUT: return Input::PostText(event.text.text);
    case SDL_MOUSEMOTION: return Input::PostPointer(Screen::FromWindowPoint(Vec2(event.motion.x, event.motion.y)));
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: return TranslateButton(event.button);
    // Positive is a turn away from the user, which matches Input's forward.
    case SDL_MOUSEWHEEL: return Input::PostWheel(float(event.wheel.y));
    case SDL_FINGERDOWN: return TranslateFinger(event.tfinger, TouchPhase::began);
    case SDL_FINGERMOTION: return TranslateFinger(event.tfinger, TouchPhase::moved);
    case SDL_FINGERUP: return TranslateFinger(event.tfinger, TouchPhase::ended);
    case SDL_SENSORUPDATE: {
      // SDL gives the force that holds the device up; the game wants the way things fall.
      const float* force = event.sensor.data;
      // Dividing by gravity turns m/s² into g. A device lying on its back reports about +9.8 on z,
      // which becomes -1.
      return Input::PostAcceleration(Vec3(force[0], force[1], force[2]) / -SDL_STANDARD_GRAVITY);
    }
  }
}
