/*
 * Edits one line of text, of which as much is shown as fits the field's width. Click starts Edit,
 * a task that runs one turn per frame: it takes characters from the keyboard, the screen keyboard
 * or the device's touch keyboard, then handles keys and clicks, until CloseKeyboard clears
 * selected. Changes go through SetText, which keeps cursor within textVal and calls Redraw to
 * scroll the view. currentInputOwner, shared by the fields, names the one being edited, and a
 * field that starts closes the one before.
 */
#include "ui/widgets/MUI_InputText.h"

#include <utility>

#include "engine/input/Input.h"
#include "engine/input/TouchKeyboard.h"
#include "engine/render/Text.h"
#include "frame/platform/Platform.h"
#include "ui/UI.h"
#include "ui/input/MUI_Input.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/text/MUI_setup_TextArea.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_ScreenKeyboard.h"

COMPONENT(MUI_InputText,
          FIELDS(textMesh, emptyTextTip, selection, onlySoftwareKeyboard, emailInput, passwordInput,
                 hideTouchScreenKbdInput, maxLength, touchScreenKbdPlaceholderText, cursorBlinkOnTime,
                 cursorBlinkOffTime, scrollSpeed, submit),
          MESSAGES(Down, Click, SetKeyboardInputActive, CloseKeyboard, UpdateText));

// Fields run on real time, for the game is often paused behind them.
namespace {

constexpr float kWidthWithoutArea = 10;
/// Frames after a press on the field in which a press is not taken as one elsewhere.
constexpr int kOwnPressFrames = 3;
/// Seconds in which the key that opens the chat is not typed into it.
constexpr float kChatKeyGuard = 0.2f;
constexpr float kTouchKeyboardRiseSeconds = 0.3f;
constexpr float kTabSeconds = 0.1f;
constexpr char32_t kFirstEmojiPlane = 0x10000;

// A glyph alone is not enough: characters from kFirstEmojiPlane up are refused.
bool IsShowable(char32_t c) { return c >= ' ' && c < kFirstEmojiPlane && Text::HasGlyph(c); }

/// Whether the key writes, deletes or moves the cursor.
bool IsEditingKey(Key key) {
  return key == Key::Backspace || key == Key::Tab || key == Key::Return || (key >= Key::Space && key <= Key::Delete) ||
         (key >= Key::Keypad0 && key <= Key::End);
}

bool IsCommand(Key letter) {
  const bool control = Input::IsHeld(Key::LeftControl) || Input::IsHeld(Key::RightControl) ||
                       Input::IsHeld(Key::LeftCommand) || Input::IsHeld(Key::RightCommand);
  return control && Input::WasPressed(letter);
}

/// A line break that was copied along with a text is no Return.
std::u32string PastedCharacters() {
  std::u32string characters = Str::Decode(Input::Clipboard());
  std::erase_if(characters, [](char32_t c) { return c < ' '; });
  return characters;
}

bool IsLeftAligned(const Text& text) {
  return text.anchor == TextAnchor::left || text.anchor == TextAnchor::topLeft || text.anchor == TextAnchor::bottomLeft;
}

}  // namespace

// ---- Life ----

void MUI_InputText::OnCreated() {
  if (auto* area = textMesh->object->Get<MUI_setup_TextArea>()) {
    // Disabled, the area leaves the scale alone, while FieldWidth still reads its W.
    area->Enable(false);
  } else {
    Log::Error("MUI_setup_TextArea required for text size");
  }
}

void MUI_InputText::Start() {
  if (!IsLeftAligned(*textMesh)) Log::Error("textMesh - Alignment - supportowany tylko Left, inne nie mają sensu");
  Redraw();
}

// Type measures kChatKeyGuard from here.
void MUI_InputText::OnEnabled() { showTime = Time::Real(); }

void MUI_InputText::Update() {
  if (!selected) return;
  BlinkCursor();
  ++updatesSinceClick;
  // Click sets the count to zero, so presses count as elsewhere from the fourth Update on. A field
  // of a screen keyboard stays open.
  if (MUI_Input::WasNowClickDown() && updatesSinceClick > kOwnPressFrames && !screenKeyboardOwner) CloseKeyboard();
}

void MUI_InputText::Verify() const { UI::VerifyKey(*this, touchScreenKbdPlaceholderText); }

// ---- The text and its picture ----

void MUI_InputText::SetText(std::string_view text) { SetText(text, Str::Length(text)); }

void MUI_InputText::SetText(std::string_view text, int cursorPos) {
  textVal = Str::Slice(text, 0, maxLength);
  // Lets callers pass cursor - 1 or cursor + 1 without looking at the ends of the text.
  cursor = Clamp(cursorPos, 0, Str::Length(textVal));
  allSelected = false;
  Redraw();
}

void MUI_InputText::UpdateText() { Redraw(); }

void MUI_InputText::ReplaceBeforeCursor(std::string_view before) {
  const std::string after = Str::Slice(textVal, cursor);
  // What follows the cursor is kept, and the new part is cut: with maxLength 10 and 4 characters
  // after the cursor, 6 fit.
  const std::string fitting = Str::Slice(before, 0, maxLength - Str::Length(after));
  SetText(fitting + after, Str::Length(fitting));
}

std::u32string MUI_InputText::DisplayText() const {
  // One dot for each character keeps the positions in the shown text equal to those in textVal.
  return passwordInput ? std::u32string(Str::Length(textVal), U'•') : Str::Decode(textVal);
}

float MUI_InputText::FieldWidth() const {
  const auto* area = textMesh->object->Get<MUI_setup_TextArea>();
  return area ? area->W : kWidthWithoutArea;
}

float MUI_InputText::WidthOf(std::u32string_view characters) const {
  return textMesh->Measure(Str::Encode(characters)) * textMesh->object->LocalScale().x;
}

void MUI_InputText::Redraw() {
  const std::u32string display = DisplayText();
  const float room = FieldWidth();
  // Has to come first: afterwards firstVisibleTextIndex is not beyond cursor, and so not beyond
  // the end of the text, on which the substr calls below rely.
  ScrollBackToCursor(display);

  if (textMeshCursor) {
    float reach = WidthOf(display.substr(firstVisibleTextIndex, cursor - firstVisibleTextIndex));
    while (reach > room && firstVisibleTextIndex < cursor) reach -= WidthOf(display.substr(firstVisibleTextIndex++, 1));
    // Half the bar's width to the left, so that its middle stands between two characters.
    textMeshCursor->object->SetLocalPosition(textMesh->object->LocalPosition() + kRight * (reach - WidthOf(U"|") / 2));
  }
  std::u32string shown;
  float width = 0;
  for (const char32_t c : display.substr(firstVisibleTextIndex)) {
    width += WidthOf({&c, 1});
    // While a cursor exists, the characters before it are shown even if they pass the room. reach
    // measured them together, this sum takes them one by one, and the two may differ.
    if (width > room && (!textMeshCursor || firstVisibleTextIndex + std::ssize(shown) >= cursor)) break;
    shown += c;
  }
  textMesh->text = Str::Encode(shown);
  SetActive(emptyTextTip, shown.empty());
  ShowSelection();
}

void MUI_InputText::SelectAll() {
  // Moves the cursor to the end and clears allSelected, so the flag is set after it.
  SetText(textVal);
  allSelected = !textVal.empty();
  ShowSelection();
}

void MUI_InputText::ShowSelection() {
  SetActive(selection, allSelected);
  if (!allSelected || !selection) return;
  const float width = WidthOf(Str::Decode(textMesh->text));
  const Vec3 place = selection->LocalPosition(), size = selection->LocalScale();
  selection->SetLocalPosition({textMesh->object->LocalPosition().x + width / 2, place.y, place.z});
  selection->SetLocalScale({width, size.y, size.z});
}

/// When the cursor leaves the field on the left, the view jumps back by half a field.
void MUI_InputText::ScrollBackToCursor(const std::u32string& display) {
  if (firstVisibleTextIndex < cursor) return;
  firstVisibleTextIndex = cursor;
  // In a field 10 wide with characters 1 wide, a cursor at 20 gives a view that starts at 15.
  for (float gained = 0; gained < FieldWidth() / 2 && firstVisibleTextIndex > 0;) {
    gained += WidthOf(display.substr(--firstVisibleTextIndex, 1));
  }
}

void MUI_InputText::CreateCursor() {
  Object* holder = Object::Create("Cursor", textMesh->object->Parent());
  holder->SetLocalScale(textMesh->object->LocalScale());
  textMeshCursor = holder->Add<Text>();
  static_cast<TextStyle&>(*textMeshCursor) = *textMesh;
  textMeshCursor->text = "|";
  textMeshCursor->Enable(false);
  cursorSetBlinkTime = 0;
  UI::ContentsChanged(object);
}

void MUI_InputText::BlinkCursor() {
  const double now = Time::Real();
  // Steady while an arrow key is held: the steps come about every scrollSpeed seconds, within
  // twice that time.
  if (now - lastScrollKeyTime < 2 * scrollSpeed) {
    textMeshCursor->Enable(true);
  } else if (now >= cursorSetBlinkTime) {
    const bool visible = !textMeshCursor->IsEnabled();
    textMeshCursor->Enable(visible);
    cursorSetBlinkTime = now + (visible ? cursorBlinkOnTime : cursorBlinkOffTime);
  }
}

// ---- Starting and ending ----

void MUI_InputText::SetKeyboardInputActive(bool active) {
  if (!active) {
    CloseKeyboard();
  } else if (!selected) {
    Click();
  }
}

void MUI_InputText::Click() {
  updatesSinceClick = 0;
  if (selected) {
    setClickCursorPos = textMesh->object->ToLocal(MUI_Input::hitPointMUI).x * textMesh->object->LocalScale().x;
  } else if (!(onlySoftwareKeyboard && TouchScreenKeyboardSupported() && OpenScreenKeyboard())) {
    editing = StartTask(Edit());
  }
}

// Clicks the first opener found among the object's own children, then among those of its parent.
bool MUI_InputText::OpenScreenKeyboard() {
  for (Object* holder : {object, object->Parent()}) {
    if (!holder) continue;
    for (Object* child : holder->Children()) {
      if (auto* opener = child->Get<MUI_Show_ScreenKeyboard>()) {
        opener->Click();
        return true;
      }
    }
  }
  return false;
}

void MUI_InputText::CloseKeyboard() {
  if (!std::exchange(selected, false)) return;
  editing.Stop();
  if (std::exchange(usesTouchKeyboard, false)) TouchKeyboard::status = TouchKeyboard::Status::closed;
  if (textMeshCursor) textMeshCursor->object->Destroy();
  // Must be empty before Redraw, which then shows the text from its start and as far as the room
  // goes.
  textMeshCursor = nullptr;
  setClickCursorPos.reset();
  firstVisibleTextIndex = 0;
  cursor = Str::Length(textVal);
  allSelected = false;
  if (textMesh) Redraw();
  if (currentInputOwner == this) currentInputOwner = nullptr;
}

Task MUI_InputText::Edit() {
  // Done before this field takes over, for that call resets the shared owner and may close the
  // shared touch keyboard.
  if (currentInputOwner) currentInputOwner->CloseKeyboard();
  const std::string oldText = textVal;
  selected = true;
  currentInputOwner = this;
  CreateCursor();
  // Now that there is a cursor, this redraws the text and puts it at the end.
  SetText(oldText);

  if (TouchScreenKeyboardSupported() && (!screenKeyboardOwner || allowInputInScreenKeyboard)) {
    co_await OpenTouchKeyboard();
    // With hideTouchScreenKbdInput set, the loop below takes over the text as it is typed; without
    // it, the text is taken once, when the keyboard is done.
    if (!hideTouchScreenKbdInput) {
      co_await AwaitTouchKeyboard();
      co_return;
    }
  }
  while (selected) {
    if (usesTouchKeyboard) {
      if (TouchKeyboard::status != TouchKeyboard::Status::active) break;
      TakeTouchKeyboardText();
    } else if (!Type(TakeTypedCharacters())) {
      // Type returns false on Return. submit is told before the field closes.
      if (submit) submit->Send("Click");
      break;
    }
    HandleKeys();
    if (setClickCursorPos) PlaceCursorAtClick();
    co_await NextFrame();
  }
  // The loop has already changed the text while typing went on, so a cancel has to put the old one
  // back.
  if (usesTouchKeyboard && TouchKeyboard::status == TouchKeyboard::Status::cancelled) SetText(oldText);
  CloseKeyboard();
}

// ---- The device's touch keyboard ----

bool MUI_InputText::TouchScreenKeyboardSupported() { return !Platform::winStore && TouchKeyboard::supported; }

Task MUI_InputText::OpenTouchKeyboard() {
  usesTouchKeyboard = true;
  TouchKeyboard::options = {emailInput, passwordInput, hideTouchScreenKbdInput,
                            Trl::Get(touchScreenKbdPlaceholderText)};
  TouchKeyboard::text = TextBeforeCursor();
  TouchKeyboard::status = TouchKeyboard::Status::active;
  // Some keyboards clear their text while they slide in.
  co_await RealSeconds(kTouchKeyboardRiseSeconds);
  TouchKeyboard::text = TextBeforeCursor();
}

Task MUI_InputText::AwaitTouchKeyboard() {
  while (TouchKeyboard::status == TouchKeyboard::Status::active) co_await NextFrame();
  // On a cancel textVal is still the old text, as nothing was taken over meanwhile.
  if (TouchKeyboard::status == TouchKeyboard::Status::done) {
    SetText(FilterUnsupportedCharacters(TouchKeyboard::text));
    if (screenKeyboardOwner) screenKeyboardOwner->OnInputEnter();
  }
  CloseKeyboard();
}

/// That keyboard edits only what lies before the cursor.
void MUI_InputText::TakeTouchKeyboardText() {
  // Taken only when different, since SetText would otherwise clear a selection in every frame.
  if (TouchKeyboard::text != TextBeforeCursor()) ReplaceBeforeCursor(FilterUnsupportedCharacters(TouchKeyboard::text));
}

std::string MUI_InputText::FilterUnsupportedCharacters(std::string_view text) const {
  std::u32string characters = Str::Decode(text);
  std::erase_if(characters, std::not_fn(IsShowable));
  return Str::Encode(characters);
}

// ---- Keys ----

bool MUI_InputText::Takes(Key key) { return currentInputOwner && IsEditingKey(key); }

void MUI_InputText::SetIsInputOfScreenKeyboard(MUI_ScreenKeyboard* owner) { screenKeyboardOwner = owner; }

void MUI_InputText::AddScreenKeyboardInput(char32_t character) {
  if (!screenKeyboardOwner) Log::Error("AddScreenKeyboardInput - only for InputOfScreenKeyboard");
  screenKeyboardInput += character;
}

std::u32string MUI_InputText::TakeTypedCharacters() {
  // The exchange empties the buffer, so each character is typed once.
  std::u32string characters = screenKeyboardOwner ? std::exchange(screenKeyboardInput, {}) : U"";
  if (!screenKeyboardOwner || allowInputInScreenKeyboard) {
    std::u32string typed = Str::Decode(Input::TypedText());
    // That system reports some keys twice.
    if (Platform::macOsStandalone && typed.size() == 2 && typed[0] == typed[1]) typed.pop_back();
    characters += typed;
  }
  if (Input::WasPressed(Key::Insert) || IsCommand(Key::V)) characters += PastedCharacters();
  return characters;
}

// Returns false when a Return ends the editing. Characters before it still count: for "ab" and a
// Return, ab is written and then false comes back.
bool MUI_InputText::Type(const std::u32string& typed) {
  if (typed.empty()) return true;
  // Return leaves the text as it is.
  const bool replaces = allSelected && typed != U"\n";
  if (replaces) SetText("");
  std::u32string before = Str::Decode(TextBeforeCursor());
  bool goesOn = true;
  const bool opening = Time::Real() - showTime < kChatKeyGuard;
  // Whichever it is, and whatever it writes on this keyboard.
  const Key chatKey = KeyboardShortcuts::GetKeyCode(KbdShortcut::ShowMultiplayerChat);
  for (const char32_t c : typed) {
    if (opening && (c == '`' || Input::IsHeld(chatKey))) continue;
    if (c == '\b') {
      // With everything selected the text has just been emptied, so Backspace deletes the whole
      // and nothing more.
      if (!before.empty()) before.pop_back();
    } else if ((c == '\n' || c == '\r') && !screenKeyboardOwner) {
      // With a screen keyboard, a Return does not come here: IsShowable refuses it and HandleKeys
      // answers the key.
      goesOn = false;
      break;
    } else if (IsShowable(c)) {
      before += c;
    }
  }
  ReplaceBeforeCursor(Str::Encode(before));
  return goesOn;
}

bool MUI_InputText::IsStepKey(Key key) {
  // The press steps at once, and holding repeats after each scrollSpeed. Both arrows and
  // BlinkCursor share lastScrollKeyTime.
  const bool steps = Input::WasPressed(key) || (Input::IsHeld(key) && Time::Real() - lastScrollKeyTime > scrollSpeed);
  if (steps) lastScrollKeyTime = Time::Real();
  return steps;
}

void MUI_InputText::HandleKeys() {
  if (IsStepKey(Key::LeftArrow)) {
    SetText(textVal, cursor - 1);
  } else if (IsStepKey(Key::RightArrow)) {
    SetText(textVal, cursor + 1);
  } else if (Input::WasPressed(Key::UpArrow) || Input::WasPressed(Key::Home)) {
    SetText(textVal, 0);
  } else if (Input::WasPressed(Key::DownArrow) || Input::WasPressed(Key::End)) {
    SetText(textVal);
  } else if (Input::WasPressed(Key::Delete)) {
    // In abcd with the cursor at 1, Delete joins a and cd and leaves the cursor at 1.
    allSelected ? SetText("") : SetText(TextBeforeCursor() + Str::Slice(textVal, cursor + 1), cursor);
  } else if (IsCommand(Key::A)) {
    SelectAll();
  } else if (Input::WasPressed(Key::Return) && screenKeyboardOwner) {
    screenKeyboardOwner->OnInputEnter();
  } else if (Input::WasPressed(Key::Tab)) {
    StartTask(MoveToNextField());
  }
}

Task MUI_InputText::MoveToNextField() {
  const Ref<MUI_InputText> next = FindNextInputText();
  // Were the next field to start in this frame, it would see the same Tab.
  co_await RealSeconds(kTabSeconds);
  // During the wait the next field may have gone or this one been closed, and then the Tab has no
  // effect.
  if (next && selected) next->SetKeyboardInputActive(true);
}

MUI_InputText* MUI_InputText::FindNextInputText() const {
  const Object* group = object;
  // Goes up two levels, or as far as there are parents. The fields found below form a round: of
  // three, the last is followed by the first.
  for (int up = 0; up < 2 && group->Parent(); ++up) group = group->Parent();
  const std::vector<MUI_InputText*> fields = group->GetAllInChildren<MUI_InputText>();
  if (fields.size() < 2) return nullptr;
  return fields[(std::ranges::find(fields, this) - fields.begin() + 1) % fields.size()];
}

void MUI_InputText::PlaceCursorAtClick() {
  int index = firstVisibleTextIndex;
  float left = 0;
  for (const char32_t c : Str::Decode(textMesh->text)) {
    const float width = WidthOf({&c, 1});
    // The cursor goes to the nearer side of a character. With widths of 1 and an unscrolled view,
    // a click at 1.4 passes the first, stays below 1.5 and gives index 1.
    if (*setClickCursorPos <= left + width / 2) break;
    left += width;
    ++index;
  }
  setClickCursorPos.reset();
  SetText(textVal, index);
  // Without this, TakeTouchKeyboardText would take the text from before the click for new typing
  // and write it before the new cursor.
  if (usesTouchKeyboard) TouchKeyboard::text = TextBeforeCursor();
}
