/*
 * Collects input events in a queue and turns them, once a frame, into a state that the game can
 * ask about. The Post functions for keys, pointer, wheel, text and touches only append; BeginFrame
 * clears what lasted one frame and then applies events from the front until one does not fit. That
 * one and those behind it stay queued, which keeps their order. Clipboard text and acceleration
 * skip the queue and count at once. The first finger is also fed into the pointer and the left
 * button.
 */
#include "engine/input/Input.h"

#include <SDL.h>

#include <bitset>
#include <deque>
#include <variant>

#include "engine/Engine.h"

namespace {

constexpr float kWheelPerNotch = 0.1f;
constexpr int kKeyCount = int(Key::Mouse4) + 1;
using Keys = std::bitset<kKeyCount>;

struct KeyEvent {
  Key key;
  bool down;
};
struct PointerEvent {
  Vec2 position;
};
struct WheelEvent {
  float notches;
};
struct TextEvent {
  std::string text;
};
using Event = std::variant<KeyEvent, PointerEvent, WheelEvent, TextEvent, Touch>;

// Guards each index into the key sets, since any number can be cast to a Key.
bool IsKey(Key key) { return key > Key::None && int(key) < kKeyCount; }
bool Has(const Keys& keys, Key key) { return IsKey(key) && keys[int(key)]; }
bool IsOver(const Touch& touch) { return touch.phase == TouchPhase::ended || touch.phase == TouchPhase::cancelled; }

/// Each `Apply` tells whether the event fits in this frame; if not, it and all after it wait.
struct State {
  void BeginFrame() {
    pressed.reset();
    released.reset();
    wheel = 0;
    typed.clear();
    std::erase_if(touches, IsOver);
    // Fingers that stay down start the frame at rest with no delta; a move applied below changes
    // that.
    for (Touch& touch : touches) touch = {touch.finger, touch.position, {}, TouchPhase::stationary};

    const auto apply = [this](const auto& event) { return Apply(event); };
    while (!waiting.empty() && std::visit(apply, waiting.front())) waiting.pop_front();
  }

  bool HasChanged(Key key) const { return Has(pressed, key) || Has(released, key); }

  bool Apply(const KeyEvent& event) {
    // Unknown keys and repeats of the present state are used up without effect, so that they
    // cannot block the queue.
    if (!IsKey(event.key) || held[int(event.key)] == event.down) return true;
    // Down, up and down again in one batch take three frames: a press, a release, a press.
    if (HasChanged(event.key)) return false;
    held[int(event.key)] = event.down;
    (event.down ? pressed : released).set(int(event.key));
    return true;
  }

  /// A click is seen where it happened, even if the pointer has moved on since.
  bool Apply(const PointerEvent& event) {
    if (HasChanged(Key::Mouse0)) return false;
    pointer = event.position;
    return true;
  }

  bool Apply(const WheelEvent& event) {
    wheel += event.notches * kWheelPerNotch;
    return true;
  }

  bool Apply(const TextEvent& event) {
    typed += event.text;
    return true;
  }

  bool Apply(const Touch& event) {
    const auto touch = std::ranges::find(touches, event.finger, &Touch::finger);
    // Moves and ends of a finger that is not down are dropped; only `began` adds one.
    if (touch == touches.end()) return event.phase != TouchPhase::began || PutDown(event);
    // A new touch must show `began` for a whole frame, and one that is over must first be cleared
    // away. A tap that begins and ends in one batch is thus spread over two frames.
    if (touch->phase == TouchPhase::began || IsOver(*touch)) return false;

    // Several moves in one frame add up: 3 and then 4 pixels give a delta of 7.
    touch->delta += event.position - touch->position;
    touch->position = event.position;
    touch->phase = IsOver(event) ? event.phase : TouchPhase::moved;
    if (event.finger == pointerFinger) FollowFinger(*touch);
    return true;
  }

  bool PutDown(const Touch& touch) {
    // Touches that ended in this frame are still listed, so a finger that lands beside one does
    // not take over the pointer.
    if (touches.empty()) {
      pointerFinger = touch.finger;
      pointer = touch.position;
      Apply(KeyEvent{Key::Mouse0, true});
    }
    touches.push_back(touch);
    return true;
  }

  void FollowFinger(const Touch& touch) {
    pointer = touch.position;
    if (!IsOver(touch)) return;
    pointerFinger.reset();
    // Written directly, without Apply, because a cancelled touch must let go of the button without
    // a release being seen.
    held.reset(int(Key::Mouse0));
    // What the system takes away from the player is no click.
    released.set(int(Key::Mouse0), touch.phase == TouchPhase::ended);
  }

  std::deque<Event> waiting;
  Keys held, pressed, released;
  Vec2 pointer;
  float wheel = 0;
  std::string typed;
  // Once set, even to an empty text, it replaces the system's clipboard until Reset.
  std::optional<std::string> clipboard;
  std::vector<Touch> touches;
  std::optional<int> pointerFinger;
  Vec3 acceleration;
};

State state;

}  // namespace

namespace Input {

bool IsHeld(Key key) { return Has(state.held, key); }
bool WasPressed(Key key) { return Has(state.pressed, key); }
bool WasReleased(Key key) { return Has(state.released, key); }

std::vector<Key> PressedKeys() {
  std::vector<Key> keys;
  for (int number = 0; number < kKeyCount; ++number)
    if (state.pressed[number]) keys.push_back(Key(number));
  return keys;
}

Vec2 MousePosition() { return state.pointer; }
float Wheel() { return state.wheel; }
const std::vector<Touch>& Touches() { return state.touches; }
Vec3 Acceleration() { return state.acceleration; }
const std::string& TypedText() { return state.typed; }

std::string Clipboard() {
  if (state.clipboard) return *state.clipboard;
  // SDL hands over ownership of this text, which must go back through SDL_free.
  const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

void PostKey(Key key, bool down) { state.waiting.push_back(KeyEvent{key, down}); }
void PostPointer(Vec2 position) { state.waiting.push_back(PointerEvent{position}); }
void PostClipboard(std::string text) { state.clipboard = std::move(text); }
void PostWheel(float notches) { state.waiting.push_back(WheelEvent{notches}); }
void PostText(std::string text) { state.waiting.push_back(TextEvent{std::move(text)}); }
void PostTouch(int finger, TouchPhase phase, Vec2 position) {
  state.waiting.push_back(Touch{finger, position, {}, phase});
}
void PostAcceleration(Vec3 acceleration) { state.acceleration = acceleration; }

void BeginFrame() { state.BeginFrame(); }
// Puts everything back to its starting value, so the posted clipboard and the acceleration go too.
void Reset() { state = {}; }

}  // namespace Input
