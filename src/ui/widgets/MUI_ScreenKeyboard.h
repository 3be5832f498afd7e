#pragma once

#include "engine/Engine.h"

class MUI_InputText;

/// The game's own keyboard, for devices without one. Its keys are descendants named after their
/// lower-case character, or "SHIFT", "SYMBOLS", "BACKSPACE" and "ENTER". Enter copies its input line
/// into the field that it was opened for. The chat keyboards derive from it.
class MUI_ScreenKeyboard : public Component {
public:
  static constexpr int kKeyCount = 29;

  Ref<Text> inputLabel;
  Ref<MUI_InputText> inputText;
  /// Hidden while the keyboard is open.
  std::vector<Ref<Object>> hideShowWindows;
  bool errorMissingButtons = true;

  void Show(MUI_InputText* field, std::string_view label, Object* screenToHide);
  /// Takes the text.
  virtual void CloseKeyboard();
  /// Leaves the field as it was.
  void CancelKeyboard() { object->SetActive(false); }
  virtual void OnInputEnter() { CloseKeyboard(); }
  void OnKeyPressed(const std::string& key);

  static std::string TrimEndLineCharacters(std::string_view text);
  /// -1 when no key has that name.
  static int FindKeyIndex(std::string_view key);
  char GetCurrentKey(int index) const;

protected:
  // A derived keyboard that overrides these calls them too.
  void Start() override { Initialize(); }
  void OnEnabled() override;
  void OnDisabled() override;

  Ref<MUI_InputText> fillInput;
  Ref<Object> hideScreen;

private:
  enum class Page { letters, symbols1, symbols2 };

  void Initialize();
  Object* FindKey(std::string_view name) const;
  void Relabel();
  void TypeKey(std::string_view key);

  bool initialized = false;
  bool shiftMode = false;
  Page symMode = Page::letters;
  std::array<Ref<Text>, kKeyCount> textKeys;
  Ref<Text> textSHIFT, textSYMBOLS;
  Ref<Object> iconSHIFT;
};

/// A button, beside or inside a text field, that opens the on-screen keyboard for it.
class MUI_Show_ScreenKeyboard : public Component {
public:
  Ref<MUI_ScreenKeyboard> keyboard;
  Ref<MUI_InputText> inputField;
  /// A text key.
  std::string inputLabel;
  Ref<Object> hideScreen;

  void Click();

  void Verify() const override;
};
