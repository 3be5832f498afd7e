// The player's hands. Everything goes through the same queue as the window's events.
#include "engine/input/Input.h"

#include "../Pilot.h"
#include "../Target.h"
#include "engine/render/Screen.h"

namespace {

/// How long a button may take to appear, as a player would wait for it.
constexpr int kPatienceFrames = 300;
// Two seconds at 60 frames a second, after which Hover stops following and raises no error.
constexpr int kPursuitFrames = 120;
constexpr int kSettleFrames = 3;
// A target that moved less than this in a frame counts as still.
constexpr float kStillPixels = 2;
constexpr int kDragFrames = 12;

// The frames run between press and release, so the game sees the key held that long. Those after
// it let the scene respond before the next command.
void Press(Pilot& pilot, Key key, int frames) {
  Input::PostKey(key, true);
  pilot.RunFrames(frames);
  Input::PostKey(key, false);
  pilot.RunFrames(kSettleFrames);
}

Vec2 AwaitPoint(Pilot& pilot, const Target& target) {
  pilot.RunUntil([&] { return target.ClickPoint().has_value(); }, kPatienceFrames);
  // Asked again after the wait, however that ended: the point is fresh, and a target that never
  // appeared is dealt with here.
  return target.RequireClickPoint();
}

void Hover(Pilot& pilot, Words& words) {
  // A bare point is taken at once, without waiting or following.
  if (words.NextIsNumber()) {
    Input::PostPointer(ReadPoint(words));
    return pilot.RunFrames();
  }
  const Target target(words);
  Vec2 point = AwaitPoint(pilot, target);
  // Follows what moves, such as the dial of the guns while the ship turns, until it holds still.
  for (int frame = 0; frame < kPursuitFrames; ++frame) {
    Input::PostPointer(point);
    pilot.RunFrames();
    const std::optional<Vec2> now = target.ClickPoint();
    // Compared after a frame has run, so it measures how far the target moved meanwhile. A target
    // that has vanished ends the pursuit too.
    if (!now || Length(*now - point) < kStillPixels) return;
    point = *now;
  }
}

void Click(Pilot& pilot, Words& words) {
  Hover(pilot, words);
  // Hover has used up the words of the point, so what is left is the time, or 2 frames by default.
  Press(pilot, Key::Mouse0, words.Frames(2));
}

Vec2 ReadOffset(Words& words) {
  // Read in its own statement to keep x before y. The offsets are fractions of the screen: 0.5 on
  // a width of 1280 is 640 pixels.
  const float x = words.Float();
  return Vec2(x, words.Float()) * Screen::Size();
}

void Drag(Pilot& pilot, Words& words) {
  Hover(pilot, words);
  // Taken from where the pointer really ended, which may differ from the first point if Hover
  // followed a moving target.
  const Vec2 from = Input::MousePosition();
  const Vec2 to = words.Take("by") ? from + ReadOffset(words) : ReadPoint(words);
  const int frames = words.Frames(kDragFrames);
  Input::PostKey(Key::Mouse0, true);
  for (int frame = 1; frame <= frames; ++frame) {
    // The frame runs before the move, so the press is first seen at the starting point. With 4
    // frames the pointer then goes to 1/4, 1/2, 3/4 and the end.
    pilot.RunFrames();
    Input::PostPointer(Lerp(from, to, float(frame) / float(frames)));
  }
  // Lets the game see the pointer at the end point before the button comes up.
  pilot.RunFrames();
  Input::PostKey(Key::Mouse0, false);
  pilot.RunFrames(kSettleFrames);
}

void TouchScreen(Pilot& pilot, Words& words) {
  const Vec2 from = words.NextIsNumber() ? ReadPoint(words) : AwaitPoint(pilot, Target(words));
  const Vec2 to = words.Take("by") ? from + ReadOffset(words) : from;
  // Without an offset the finger stays put: 2 frames make a tap, and a longer time a hold. With
  // one it is a swipe of 12 frames by default.
  const int frames = words.Frames(to == from ? 2 : kDragFrames);
  Input::PostTouch(0, TouchPhase::began, from);
  for (int frame = 1; frame <= frames; ++frame) {
    pilot.RunFrames();
    if (to != from) Input::PostTouch(0, TouchPhase::moved, Lerp(from, to, float(frame) / float(frames)));
  }
  pilot.RunFrames();
  // Lifted a frame after the last move, at the very end point.
  Input::PostTouch(0, TouchPhase::ended, to);
  pilot.RunFrames(kSettleFrames);
}

void Pinch(Pilot& pilot, Words& words) {
  const float from = words.Float(), to = words.Float();
  // Runs 13 frames: the touch begins at 0, moves from 1 to 11 and ends at 12.
  for (int frame = 0; frame <= kDragFrames; ++frame) {
    const TouchPhase phase = frame == 0            ? TouchPhase::began
                             : frame < kDragFrames ? TouchPhase::moved
                                                   : TouchPhase::ended;
    // Half the distance goes to each side of the middle, so 0.4 puts the fingers at 0.3 and 0.7 of
    // the width.
    const float reach = Lerp(from, to, float(frame) / kDragFrames) / 2;
    Input::PostTouch(0, phase, Vec2(0.5f - reach, 0.5f) * Screen::Size());
    Input::PostTouch(1, phase, Vec2(0.5f + reach, 0.5f) * Screen::Size());
    pilot.RunFrames();
  }
}

void Wheel(Pilot& pilot, Words& words) {
  const int notches = words.Int();
  if (!words.AtEnd()) Hover(pilot, words);
  // Posted notch by notch, two frames apart: -3 gives three turns backward.
  for (int i = 0; i < std::abs(notches); ++i) {
    Input::PostWheel(Sign(float(notches)));
    pilot.RunFrames(2);
  }
}

void Type(Pilot& pilot, Words& words) {
  // Goes by whole characters, not bytes, so an accented letter arrives in one piece, one character
  // a frame.
  for (char32_t character : Str::Decode(words.Rest())) {
    Input::PostText(Str::Encode(character));
    pilot.RunFrames();
  }
  pilot.RunFrames(kSettleFrames);
}

void Tap(Pilot& pilot, Words& words) {
  const Key key = words.Enum<Key>();
  for (int times = words.AtEnd() ? 1 : words.Int(); times > 0; --times) {
    // These two are posted as text as well as keys, before the press.
    if (key == Key::Return || key == Key::Backspace) Input::PostText(key == Key::Return ? "\n" : "\b");
    Press(pilot, key, 1);
  }
}

void Hold(Pilot& pilot, Words& words) {
  const Key key = words.Enum<Key>();
  // The key stays down for the given time, and the command returns only after the release.
  Press(pilot, key, words.Frames());
}

void Tilt(Pilot&, Words& words) {
  Vec3 acceleration;
  ReadValue(acceleration, words.Rest());
  // Runs no frame itself, so the tilt is first felt when a later command does.
  Input::PostAcceleration(acceleration);
}

// Registers the commands when the program's static objects are initialised. Down and up run no
// frames, so several keys can change before the game next looks.
const bool kRegistered = Pilot::AddCommands({
    {"click POINT [TIME]", "presses and releases the left button; waits up to 5 s for a target", Click},
    {"hover POINT", "moves the pointer", Hover},
    {"drag POINT POINT|by DX DY [TIME]", "drags with the left button", Drag},
    {"wheel NOTCHES [POINT]", "turns the wheel; forward is positive", Wheel},
    {"touch POINT [by DX DY] [TIME]", "taps, holds or swipes with one finger", TouchScreen},
    {"pinch FROM TO", "moves two fingers from one distance to another, in screen widths", Pinch},
    {"tilt X Y Z", "holds the device so that it feels this acceleration", Tilt},
    {"key KEY [TIMES]", "taps a key: A, Alpha1, Space, Escape, Return...", Tap},
    {"hold KEY TIME", "holds a key", Hold},
    {"down KEY", "presses a key and keeps it down",
     [](Pilot&, Words& words) { Input::PostKey(words.Enum<Key>(), true); }},
    {"up KEY", "lets a key go", [](Pilot&, Words& words) { Input::PostKey(words.Enum<Key>(), false); }},
    {"copy TEXT", "puts the rest of the line on the clipboard",
     [](Pilot&, Words& words) { Input::PostClipboard(words.Rest()); }},
    {"type TEXT", "types the rest of the line", Type},
});

}  // namespace
