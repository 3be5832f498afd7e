/*
 * Checks that a key serves one action at a time, that bindings survive being stored as JSON under
 * "shortcuts", and that the settings window changes them by a double click. MUI_Input keeps its
 * own copy of the back key, which has to follow every change here.
 */
#include "ui/keyboard/KeyboardShortcuts.h"

#include "engine/input/Input.h"
#include "engine/services/Prefs.h"
#include "support/EngineTest.h"
#include "ui/input/MUI_Input.h"
#include "ui/keyboard/Window_KeyboardCustomization.h"

namespace {

using KeyboardShortcutsTest = EngineTest;

TEST_F(KeyboardShortcutsTest, AKeyServesOneActionAndIsStored) {
  // Escape belongs to Back by default, so Fire takes it away and Back is stored as 0, no key.
  KeyboardShortcuts::SetCustomShortcutKey(KbdShortcut::Fire, Key::Escape);
  EXPECT_EQ(MUI_Input::backKeyCode, Key::None);
  KeyboardShortcuts::SaveCustomChanges();
  const std::string stored = Prefs::GetString("shortcuts");
  EXPECT_TRUE(stored.starts_with(R"({"shortcuts":{"Back":0,"KeyboardHelp":282,)")) << stored;
  EXPECT_TRUE(stored.ends_with(R"("FreeCameraFast2":305}})")) << stored;

  // The reset leaves the stored text alone, so loading brings the custom key back.
  KeyboardShortcuts::ResetCustomShortcuts();
  EXPECT_EQ(MUI_Input::backKeyCode, Key::Escape);
  KeyboardShortcuts::LoadCustomShortcuts();
  EXPECT_EQ(KeyboardShortcuts::GetKeyCode(KbdShortcut::Fire), Key::Escape);
}

TEST_F(KeyboardShortcutsTest, UnreadableBindingsKeepTheirDefaults) {
  KeyboardShortcuts::Init();
  // In turn: cut off, not an object, the wrong type inside, a key that is no number beside an
  // unknown action, and a number too large for an int.
  for (const char* stored : {"{", "[1]", R"({"shortcuts":7})", R"({"shortcuts":{"Fire":"x","Dance":3}})",
                             R"({"shortcuts":{"Fire":99999999999}})"}) {
    Prefs::SetString("shortcuts", stored);
    KeyboardShortcuts::LoadCustomShortcuts();
    EXPECT_EQ(KeyboardShortcuts::GetKeyCode(KbdShortcut::Fire), Key::Space) << stored;
  }
  EXPECT_EQ(KeyboardShortcuts::GetKeyName(KbdShortcut::SelectBombs), "1");
}

TEST_F(KeyboardShortcutsTest, TwoSlowClicksAreNoDoubleClickEvenInAPause) {
  auto& window = Build(R"(<Use template="settings/Keyboard"/>)")->Require<Window_KeyboardCustomization>();
  Time::SetScale(0);
  RunFrames();
  window.OnClickShortcut(0);
  // Forty frames are two thirds of a second. The late click counts as a new first one, and the
  // third, with no frame between, completes the pair.
  RunFrames(40);
  window.OnClickShortcut(0);
  EXPECT_EQ(MUI_Input::backKeyCode, Key::Escape);
  window.OnClickShortcut(0);
  EXPECT_EQ(MUI_Input::backKeyCode, Key::None);

  // The key that becomes "back" must not close the window with the same press.
  Input::PostKey(Key::Mouse0, true);
  // Both buttons go down in one frame, and Mouse1 is the one that gets bound.
  Input::PostKey(Key::Mouse1, true);
  RunFrames();
  EXPECT_EQ(MUI_Input::backKeyCode, Key::Mouse1);
  EXPECT_TRUE(window.object->IsActive());
}

}  // namespace
