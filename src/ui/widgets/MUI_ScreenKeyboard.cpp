/*
 * Turns presses, which arrive as key names, into characters for the keyboard's own input line; the
 * target field changes only on closing. `Show` activates the object, which resets the page through
 * `OnEnabled`, and then loads the field's text into that line. `CloseKeyboard` copies the text
 * back and deactivates the object, while `CancelKeyboard` only deactivates it. `OnDisabled` then
 * brings back what was hidden. The button component at the end calls `Show` for one field.
 */
#include "ui/widgets/MUI_ScreenKeyboard.h"

#include <utility>

#include "engine/render/Text.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_InputText.h"

COMPONENT(MUI_ScreenKeyboard, FIELDS(inputLabel, inputText, hideShowWindows, errorMissingButtons),
          MESSAGES(OnKeyPressed, CloseKeyboard, CancelKeyboard, OnInputEnter));
COMPONENT(MUI_Show_ScreenKeyboard, FIELDS(keyboard, inputField, inputLabel, hideScreen), MESSAGES(Click));

namespace {

// A space anywhere but on the space bar is a blank key.
constexpr std::string_view baseKeys = "qwertyuiopasdfghjklzxcvbnm@ .";
constexpr std::string_view shiftKeys = "QWERTYUIOPASDFGHJKLZXCVBNM@ .";
constexpr std::string_view sym1Keys = "1234567890_&%=+-*()!?'\":;,@ .";
constexpr std::string_view sym2Keys = "#/\\[]{}<>|$~^`            @ .";
// The strings are parallel: an index stands for one key, and the page picks the string. Index 0
// gives q, Q, 1 or #.
static_assert(baseKeys.size() == MUI_ScreenKeyboard::kKeyCount && shiftKeys.size() == baseKeys.size() &&
              sym1Keys.size() == baseKeys.size() && sym2Keys.size() == baseKeys.size());

}  // namespace

// `field` may be null: the line then starts empty and closing copies nothing.
void MUI_ScreenKeyboard::Show(MUI_InputText* field, std::string_view label, Object* screenToHide) {
  object->SetActive(true);
  fillInput = field;
  hideScreen = screenToHide;
  // Has to precede `SetText`, as a later change would need an `UpdateText` to redraw the line.
  inputText->passwordInput = field && field->passwordInput;
  inputText->SetText(field ? field->GetText() : "");
  UI::SetText(inputLabel, label);
  inputText->SetKeyboardInputActive(true);
  SetActive(hideScreen, false);
}

void MUI_ScreenKeyboard::CloseKeyboard() {
  SetActive(hideScreen, true);
  if (fillInput) fillInput->SetText(TrimEndLineCharacters(inputText->GetText()));
  object->SetActive(false);
}

// Opening starts on the lower-case letters, whatever page was left. `Initialize` goes first
// because `Relabel` writes to the labels it finds.
void MUI_ScreenKeyboard::OnEnabled() {
  Initialize();
  for (Object* window : hideShowWindows) SetActive(window, false);
  shiftMode = false;
  symMode = Page::letters;
  Relabel();
}

void MUI_ScreenKeyboard::OnDisabled() {
  if (inputText) inputText->CloseKeyboard();
  SetActive(hideScreen, true);
  for (Object* window : hideShowWindows) SetActive(window, true);
}

// `Start` and `OnEnabled` both call this, and the flag lets only the first call search. Keys added
// later are not picked up.
void MUI_ScreenKeyboard::Initialize() {
  if (std::exchange(initialized, true)) return;
  for (int i = 0; i < kKeyCount; ++i) {
    if (Object* key = FindKey(baseKeys.substr(i, 1))) textKeys[i] = key->GetInChildren<Text>(true);
  }
  if (Object* shift = FindKey("SHIFT")) {
    for (Object* child : shift->Children()) {
      if (Text* label = child->Get<Text>()) {
        textSHIFT = label;
      } else {
        iconSHIFT = child;
      }
    }
  }
  if (Object* symbols = FindKey("SYMBOLS")) textSYMBOLS = symbols->GetInChildren<Text>(true);

  if (!inputText) return Log::Error("inputText missing");
  inputText->SetIsInputOfScreenKeyboard(this);
}

Object* MUI_ScreenKeyboard::FindKey(std::string_view name) const {
  Object* key = object->FindDescendant(name);
  if (!key && errorMissingButtons) Log::Error("Can't find key button for key {}", name);
  return key;
}

// SHIFT and SYMBOLS show where a press leads, not the current page: on the first symbol page SHIFT
// reads "#/", the start of the second.
void MUI_ScreenKeyboard::Relabel() {
  for (int i = 0; i < kKeyCount; ++i) UI::SetText(textKeys[i], std::string(1, GetCurrentKey(i)));
  const bool letters = symMode == Page::letters;
  UI::SetText(textSYMBOLS, letters ? "#12" : "aB");
  UI::SetText(textSHIFT, symMode == Page::symbols1 ? "#/" : "12");
  SetActive(textSHIFT, !letters);
  SetActive(iconSHIFT, letters);
}

// SHIFT is a lock, since typing does not reset `shiftMode`. On the symbol pages it swaps those
// pages and leaves `shiftMode` alone, so capitals survive a detour through the symbols.
void MUI_ScreenKeyboard::OnKeyPressed(const std::string& key) {
  if (key == "SHIFT") {
    if (symMode == Page::letters) {
      shiftMode = !shiftMode;
    } else {
      symMode = symMode == Page::symbols1 ? Page::symbols2 : Page::symbols1;
    }
    Relabel();
  } else if (key == "SYMBOLS") {
    symMode = symMode == Page::letters ? Page::symbols1 : Page::letters;
    Relabel();
  } else if (key == "BACKSPACE") {
    inputText->AddScreenKeyboardInput('\b');
  } else if (key == "ENTER") {
    CloseKeyboard();
  } else {
    TypeKey(key);
  }
}

void MUI_ScreenKeyboard::TypeKey(std::string_view key) {
  const int index = FindKeyIndex(key);
  if (index < 0) return Log::Error("Unknown key");
  const char character = GetCurrentKey(index);
  // The z key is blank on the second symbol page: its character there is a space but its base
  // character is not, so nothing is typed.
  if (character != ' ' || baseKeys[index] == ' ') inputText->AddScreenKeyboardInput(character);
}

// Breaks inside the text stay: "\nab\n" gives "ab". For text of breaks alone, `min` turns npos
// into the size, and npos + 1 wraps to 0, which gives an empty string.
std::string MUI_ScreenKeyboard::TrimEndLineCharacters(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of("\r\n"), text.size()));
  return std::string(text.substr(0, text.find_last_not_of("\r\n") + 1));
}

// Only the first character counts, and it is looked up among the unshifted keys whatever the page.
int MUI_ScreenKeyboard::FindKeyIndex(std::string_view key) {
  const size_t index = key.empty() ? baseKeys.npos : baseKeys.find(key.front());
  return index == baseKeys.npos ? -1 : int(index);
}

char MUI_ScreenKeyboard::GetCurrentKey(int index) const {
  if (symMode == Page::letters) return (shiftMode ? shiftKeys : baseKeys).at(index);
  return (symMode == Page::symbols1 ? sym1Keys : sym2Keys).at(index);
}

void MUI_Show_ScreenKeyboard::Click() {
  if (!keyboard) return;
  // Only one field edits at a time, so this one stops before the keyboard's line takes over.
  if (inputField) inputField->CloseKeyboard();
  keyboard->Show(inputField, Trl::Get(inputLabel), hideScreen);
}

void MUI_Show_ScreenKeyboard::Verify() const { UI::VerifyKey(*this, inputLabel); }
