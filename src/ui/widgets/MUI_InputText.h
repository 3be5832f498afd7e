#pragma once

#include "engine/Engine.h"

enum class Key : int;
class MUI_ScreenKeyboard;

/// A one-line text field. It shows the part of its text that fits, masks passwords, and takes input from
/// a real keyboard, the device's touch keyboard or the game's own. Only one field edits at a time, and
/// nobody is told of a change: screens read `GetText` when they need it.
class MUI_InputText : public Component {
public:
  static inline Ref<MUI_InputText> currentInputOwner;

  /// Left-aligned, with a `MUI_setup_TextArea` that gives the field's width.
  Ref<Text> textMesh;
  /// Shown while the field is empty.
  Ref<Text> emptyTextTip;
  /// Lies behind the text while all of it is selected.
  Ref<Object> selection;
  bool onlySoftwareKeyboard = false;
  bool emailInput = false;
  bool passwordInput = false;
  bool hideTouchScreenKbdInput = false;
  int maxLength = INT32_MAX;  ///< In characters.
  /// A text key.
  std::string touchScreenKbdPlaceholderText;
  float cursorBlinkOnTime = 0.8f;
  float cursorBlinkOffTime = 0.6f;
  /// Seconds between the steps of a held cursor key.
  float scrollSpeed = 0.15f;
  /// The button that Return clicks. Without one, Return only ends the typing.
  Ref<Object> submit;

  const std::string& GetText() const { return textVal; }
  /// Puts the cursor at the end.
  void SetText(std::string_view text);
  void SetText(std::string_view text, int cursorPos);
  /// Draws the text again, after `passwordInput` has changed.
  void UpdateText();

  /// Whether the field that is being edited, if any, answers to this key.
  static bool Takes(Key key);
  void SetKeyboardInputActive(bool active);
  void CloseKeyboard();
  void Down() { updatesSinceClick = 0; }
  void Click();

  // As the input line of an on-screen keyboard.

  void SetIsInputOfScreenKeyboard(MUI_ScreenKeyboard* owner);
  /// Lets other keyboards type into the line too.
  void SetAllowInputInScreenKeyboard() { allowInputInScreenKeyboard = true; }
  void AddScreenKeyboardInput(char32_t character);

  static bool TouchScreenKeyboardSupported();
  /// The field that Tab leads to: the next active one below this field's grandparent.
  MUI_InputText* FindNextInputText() const;
  /// Drops emoji and whatever else the font cannot show.
  std::string FilterUnsupportedCharacters(std::string_view text) const;

  void Verify() const override;

private:
  void OnCreated() override;
  void Start() override;
  void OnEnabled() override;
  void OnDisabled() override { CloseKeyboard(); }
  void Update() override;

  // Drawing.
  /// Widths are in the units of the text's parent.
  float FieldWidth() const;
  void Redraw();
  void ShowSelection();
  void ScrollBackToCursor(const std::u32string& display);
  float WidthOf(std::u32string_view characters) const;
  std::u32string DisplayText() const;
  void CreateCursor();
  void BlinkCursor();

  // Editing.
  bool OpenScreenKeyboard();
  Task Edit();
  Task OpenTouchKeyboard();
  Task AwaitTouchKeyboard();
  std::u32string TakeTypedCharacters();
  /// False when the characters end the editing.
  bool Type(const std::u32string& typed);
  void SelectAll();
  void TakeTouchKeyboardText();
  void HandleKeys();
  bool IsStepKey(Key key);
  Task MoveToNextField();
  void PlaceCursorAtClick();
  std::string TextBeforeCursor() const { return Str::Slice(textVal, 0, cursor); }
  void ReplaceBeforeCursor(std::string_view before);

  std::string textVal;
  /// In characters.
  int cursor = 0;
  int firstVisibleTextIndex = 0;
  bool allSelected = false;

  bool selected = false;
  bool usesTouchKeyboard = false;
  TaskHandle editing;
  int updatesSinceClick = 0;
  double showTime = 0;
  double lastScrollKeyTime = -1;
  /// From the start of the shown text.
  std::optional<float> setClickCursorPos;

  Ref<Text> textMeshCursor;
  float cursorSetBlinkTime = 0;

  Ref<MUI_ScreenKeyboard> screenKeyboardOwner;
  bool allowInputInScreenKeyboard = false;
  std::u32string screenKeyboardInput;
};
