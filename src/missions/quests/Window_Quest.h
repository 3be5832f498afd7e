#pragma once

#include "engine/Engine.h"

class MUI_multipage_text;

/// The window in which the people of a quest speak: a portrait, a name, a text page by page, and then the answers.
/// In a script, a line "#tag" hands the word to that character, and "#null" to a narrator without a face.
class Window_Quest : public Component {
public:
  using Answer = std::function<void(int)>;

  /// The first leaves room for the portrait. Both have `buttonNextLine` as their next-page button.
  Ref<MUI_multipage_text> dialogText, dialogTextFullWidth;
  Ref<Text> characterName;
  Ref<Renderer> icon;
  Ref<Object> buttonYes, buttonNo, buttonClose, buttonCloseSingle, buttonResign, buttonNextLine;
  std::vector<Ref<Object>> customChoiceButtons;

  /// Takes finished texts. `name` and `portrait` serve a text that is not a script; choices replace all other answers.
  void ShowText(const std::string& text, std::vector<std::string> choices, const std::string& name,
                std::shared_ptr<Material> portrait, bool yesno, bool resign, Answer callback);

  void Next();
  void OnYes() { Close(1); }
  void OnNo() { Close(0); }
  void OnClose() { Close(1); }
  void OnResign() { Close(0); }
  void OnCustomChoice(int idx) { Close(idx); }

  struct Speech {
    std::string tag, text;
  };
  /// Empty for a text that is not a script.
  static std::vector<Speech> ReadMulticharacter(std::string_view text);
  /// The text as a script in which a narrator has the last word. `speaker` is the tag of who says a text that is none.
  static std::string WithNarrator(const std::string& text, const std::string& speaker, const std::string& lastWord);

private:
  void ShowCurrMulticharacter();
  void ShowSpeaker(const std::string& text, const std::string& name, std::shared_ptr<Material> portrait);
  void UpdateButtons();
  void Close(int result);

  bool showYesNo = false;
  bool showResign = false;
  std::vector<std::string> customChoiceTexts;
  Answer resultCallback;
  std::vector<Speech> script;
  int currMultiCharacterIndex = -1;
  /// The next button leads to the next speaker instead of the next page.
  bool showNextTextMultiCharacter = false;
};
