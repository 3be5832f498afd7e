/*
 * Lists the customizable actions, one line each, and rebinds the one that was double-clicked to
 * the next key pressed. Start clones the lines from a pattern, and a line's index is also the
 * index of its binding in KeyboardShortcuts, so both lists must keep the same order and length.
 * While selectedIndex is set, other key queries are blocked and LateUpdate waits for the key. A
 * new binding applies at once, but is saved when the window is disabled.
 */
#include "ui/keyboard/Window_KeyboardCustomization.h"

#include <utility>

#include "engine/input/Input.h"
#include "engine/render/Text.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/text/Trl.h"

COMPONENT(Window_KeyboardCustomization, FIELDS(firstLine, nextLine, buttonCloseToSettings, buttonCloseToIngame),
          MESSAGES(OnClickShortcut, OnClickReset));

namespace {

/// Real time, for at sea this window is open in a pause.
constexpr float kDoubleClickSeconds = 0.5f;

}  // namespace

void Window_KeyboardCustomization::Start() {
  Object* pattern = firstLine->object;
  // Negative when nextLine lies below firstLine, so the clones run downwards.
  const float spacing = nextLine->object->LocalPosition().y - pattern->LocalPosition().y;
  for (size_t i = 0; i < KeyboardShortcuts::GetCustomShortcutKeys().size(); ++i) {
    Object* line = pattern->Clone(pattern->Parent());
    line->name = EnumName(KeyboardShortcuts::GetCustomShortcutKeys()[i].shortcut);
    line->SetLocalPosition(pattern->LocalPosition() + kUp * (spacing * float(i)));
    line->SendRequired("MUI_SetParam", int(i));
    shortcutLines.push_back(line->Get<Text>());
  }
  // The pattern is hidden but still needed: AlignOnDash reads its position.
  SetActive(firstLine, false);
  SetActive(nextLine, false);
  WriteLines();
}

void Window_KeyboardCustomization::OnEnabled() {
  SetActive(buttonCloseToIngame, openingFromShortcut);
  SetActive(buttonCloseToSettings, !openingFromShortcut);
  // The language may have changed since the window was last open.
  WriteLines();
}

void Window_KeyboardCustomization::OnDisabled() {
  openingFromShortcut = false;
  // Closing during a rebinding drops it. The block on keys is static and would outlast the window
  // if UpdateBackShortcut did not lift it.
  selectedIndex = -1;
  KeyboardShortcuts::UpdateBackShortcut();
  KeyboardShortcuts::SaveCustomChanges();
}

// After every Update, so that a key bound to "back" does not close the window with the same press.
void Window_KeyboardCustomization::LateUpdate() {
  if (selectedIndex < 0) return;
  for (Key key : Input::PressedKeys()) {
    // The mouse button that picks lines cannot become a binding.
    if (key == Key::Mouse0) continue;
    KeyboardShortcuts::SetCustomShortcutKey(KeyboardShortcuts::GetCustomShortcutKeys()[selectedIndex].shortcut, key);
    // This sets selectedIndex to -1, so the loop must stop here: a second key in the same frame
    // would index the list with -1.
    EndRebinding();
    return;
  }
}

void Window_KeyboardCustomization::OnClickShortcut(int index) {
  if (index < 0 || index >= int(shortcutLines.size())) return;
  // A click on a line during a rebinding cancels it and leaves the binding as it was.
  if (selectedIndex >= 0) {
    EndRebinding();
  } else if (firstClickIndex >= 0 && Time::Real() - firstClickTime < kDoubleClickSeconds) {
    // Clearing the first click makes the next double click start afresh.
    selectedIndex = std::exchange(firstClickIndex, -1);
    KeyboardShortcuts::BlockBackShortcut();
    WriteLines();
  } else {
    firstClickIndex = index;
    firstClickTime = Time::Real();
  }
}

void Window_KeyboardCustomization::OnClickReset() {
  KeyboardShortcuts::ResetCustomShortcuts();
  EndRebinding();
}

void Window_KeyboardCustomization::EndRebinding() {
  selectedIndex = -1;
  KeyboardShortcuts::UpdateBackShortcut();
  WriteLines();
}

void Window_KeyboardCustomization::WriteLines() {
  for (int i = 0; i < int(shortcutLines.size()); ++i) {
    const KbdShortcut shortcut = KeyboardShortcuts::GetCustomShortcutKeys()[i].shortcut;
    const std::string key =
        i == selectedIndex ? Trl::Get("tKeyboardEditingKey") : KeyboardShortcuts::GetKeyName(shortcut);
    Text& line = *shortcutLines[i];
    line.text = key + "  -  " + Trl::Get("tKbdShortcut_" + EnumName(shortcut));
    line.font = i == selectedIndex ? FontStyle::bold : FontStyle::regular;
    AlignOnDash(line, key);
  }
}

// The keys end and the actions begin in one column, as in a table.
void Window_KeyboardCustomization::AlignOnDash(Text& line, const std::string& key) const {
  // Moves the line left by the width of its key: with the pattern at x = 2 and a key 0.5 wide, the
  // line starts at 1.5.
  const float keyWidth = line.Measure(key);
  line.object->SetLocalPosition(WithX(line.object->LocalPosition(), firstLine->object->LocalPosition().x - keyWidth));
}
