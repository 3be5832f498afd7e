/*
 * Feeds input events in and checks what the game sees of them frame by frame. Events go in either
 * through the Post functions or, for keys, through Strike(), which sends an SDL event through
 * SdlInput::Translate(). They wait until RunFrames() takes them up, so each test posts first, runs
 * a frame and then asks.
 */
#include "engine/input/Input.h"

#include <SDL.h>

#include "engine/input/SdlInput.h"
#include "support/EngineTest.h"

namespace {

using InputTest = EngineTest;

// Sends a key press alone and no release, so a struck key stays down for the rest of the test.
void Strike(SDL_Scancode place, SDL_Keycode printed, bool repeat = false) {
  SDL_Event event{};
  event.key = {.type = SDL_KEYDOWN, .repeat = repeat, .keysym = {.scancode = place, .sym = printed}};
  SdlInput::Translate(event);
}

// All four events arrive before one frame. The release is held back to the second frame, or the
// press would never be seen as held, and the move behind it waits for the third. Whoever acts on
// the release thus still finds the pointer at (10, 20).
TEST_F(InputTest, AClickWithinOneFrameIsAPressThenAReleaseWhereItHappened) {
  Input::PostPointer({10, 20});
  Input::PostKey(Key::Mouse0, true);
  Input::PostKey(Key::Mouse0, false);
  Input::PostPointer({500, 500});
  RunFrames();
  EXPECT_TRUE(Input::WasPressed(Key::Mouse0) && Input::IsHeld(Key::Mouse0) && !Input::WasReleased(Key::Mouse0));
  RunFrames();
  EXPECT_TRUE(Input::WasReleased(Key::Mouse0) && !Input::IsHeld(Key::Mouse0));
  EXPECT_EQ(Input::MousePosition(), Vec2(10, 20));
  RunFrames();
  EXPECT_EQ(Input::MousePosition(), Vec2(500, 500));
}

TEST_F(InputTest, TouchesGoThroughTheirPhasesAndTheFirstWorksThePointer) {
  Input::PostTouch(7, TouchPhase::began, {100, 100});
  Input::PostTouch(9, TouchPhase::began, {300, 100});
  Input::PostTouch(7, TouchPhase::moved, {90, 100});
  Input::PostTouch(7, TouchPhase::moved, {80, 100});
  RunFrames();
  ASSERT_EQ(Input::Touches().size(), 2u);
  EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::began);
  EXPECT_TRUE(Input::WasPressed(Key::Mouse0));
  RunFrames();
  // Both moves of finger 7 fall into one frame and add up: from 100 over 90 to 80 makes -20.
  EXPECT_EQ(Input::Touches()[0].delta, Vec2(-20, 0));
  EXPECT_EQ(Input::Touches()[1].phase, TouchPhase::stationary);
  EXPECT_EQ(Input::MousePosition(), Vec2(80, 100));

  Input::PostTouch(7, TouchPhase::cancelled, {80, 100});
  RunFrames();
  // A cancelled touch lets go of the mouse button without a release, so that it does not count as
  // a click.
  EXPECT_FALSE(Input::IsHeld(Key::Mouse0) || Input::WasReleased(Key::Mouse0));
  RunFrames();
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].finger, 9);
}

// The number is what a stored binding holds, so it must not change. The printed letter decides
// where it is a Latin one: the place of Q that prints a gives A. Where it is not, as with the
// ampersand or the Cyrillic letter, the place on the keyboard decides.
TEST_F(InputTest, KeysKeepTheNumbersThatStoredBindingsHoldOnAnyLayout) {
  const std::tuple<SDL_Scancode, SDL_Keycode, int, const char*> cases[] = {
      {SDL_SCANCODE_ESCAPE, SDLK_ESCAPE, 27, "Escape"},
      {SDL_SCANCODE_F12, SDLK_F12, 293, "F12"},
      {SDL_SCANCODE_LEFT, SDLK_LEFT, 276, "LeftArrow"},
      {SDL_SCANCODE_KP_PLUS, SDLK_KP_PLUS, 270, "KeypadPlus"},
      {SDL_SCANCODE_LCTRL, SDLK_LCTRL, 306, "LeftControl"},
      {SDL_SCANCODE_RALT, SDLK_RALT, 307, "RightAlt"},
      {SDL_SCANCODE_GRAVE, SDLK_BACKQUOTE, 96, "BackQuote"},
      {SDL_SCANCODE_Q, SDLK_a, 97, "A"},               // French
      {SDL_SCANCODE_1, SDLK_AMPERSAND, 49, "Alpha1"},  // French
      {SDL_SCANCODE_W, U'ц', 119, "W"},                // Russian
  };
  for (const auto& [place, printed, number, name] : cases) {
    Strike(place, printed);
    RunFrames();
    // The keys struck in earlier rounds are still down, and the exact list shows that they are not
    // reported as pressed again.
    EXPECT_EQ(Input::PressedKeys(), std::vector{Key(number)}) << name;
    EXPECT_EQ(EnumName(Key(number)), name);
  }
  for (const int damagedBinding : {0, -5, 9999}) EXPECT_FALSE(Input::IsHeld(Key(damagedBinding)));
}

TEST_F(InputTest, AHeldBackspaceKeepsTypingButIsPressedOnce) {
  Strike(SDL_SCANCODE_BACKSPACE, SDLK_BACKSPACE);
  RunFrames();
  Strike(SDL_SCANCODE_BACKSPACE, SDLK_BACKSPACE, true);
  RunFrames();
  // A repeat types another character but is no new press. The text belongs to its frame alone and
  // is empty in the next.
  EXPECT_EQ(Input::TypedText(), "\b");
  EXPECT_FALSE(Input::WasPressed(Key::Backspace));
  RunFrames();
  EXPECT_EQ(Input::TypedText(), "");
}

}  // namespace
