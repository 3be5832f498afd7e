#pragma once

#include "engine/Engine.h"

/// The list of keyboard actions. A double click on a line and then a key rebinds it.
class Window_KeyboardCustomization : public Component {
public:
  Ref<Text> firstLine;  ///< The pattern of a line, where the first key ends.
  Ref<Text> nextLine;   ///< Marks the line spacing.
  Ref<Object> buttonCloseToSettings;
  Ref<Object> buttonCloseToIngame;

  /// The help key is opening the window, so closing it leads back to the game.
  static void OnOpeningFromShortcut() { openingFromShortcut = true; }

  void Start() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void LateUpdate() override;

  void OnClickShortcut(int index);
  void OnClickReset();

private:
  void EndRebinding();
  void WriteLines();
  void AlignOnDash(Text& line, const std::string& key) const;

  static inline bool openingFromShortcut = false;
  std::vector<Ref<Text>> shortcutLines;
  int selectedIndex = -1;
  int firstClickIndex = -1;
  double firstClickTime = 0;
};
