#pragma once

#include "engine/Engine.h"
#include "engine/render/TextStyle.h"

/// Shows a long text a page at a time. A line "<page_break>" ends a page early, and "<center>" anywhere
/// on a page centres it. The text object needs a `MUI_setup_LineBreak`.
class MUI_multipage_text : public Component {
public:
  int maxLines = 12;
  /// Page what the text object holds at the start.
  bool activateOnStart = false;
  bool resetOnOpen = false;
  /// `Next` on the last page switches the object off.
  bool closeOnEnd = false;
  /// `PrepareText` is given a key.
  bool translate = false;
  Ref<Object> buttonClose, buttonNext, buttonPrev;
  /// The object's own when not set.
  Ref<Text> text;

  void PrepareText(const std::string& textOrKey);
  void PrepareTextTranslated(const std::string& translated);
  void Next();
  void Prev();
  void CloseNow() { object->SetActive(false); }
  static bool IsEmpty(std::string_view line);

private:
  struct Placement {
    float x;
    TextAnchor anchor;
    TextAlignment alignment;
  };

  void Start() override;
  void OnEnabled() override;
  void ShowPage();
  void PlacePage(bool centred);

  std::vector<std::string> lines;
  /// The first line of the next page.
  int lineToShow = 0;
  /// The first line of each page up to the one shown.
  std::vector<int> pageStarts;
  std::optional<Placement> designed;
};
