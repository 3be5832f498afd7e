#pragma once

#include "engine/Engine.h"

/// Wraps its object's text on the first frame and whenever the object is told "TextChanged".
class MUI_setup_LineBreak : public Component {
public:
  /// Set for languages whose files place their line breaks by hand.
  static inline bool dontRemoveLineBreaks = false;

  /// In the parent's units.
  float wantedWidth = 5;
  bool removeLineBreaks = false;
  bool removeSingleLineBreaks = false;
  int leaveFirstNbreaks = 0;
  bool justifyLines = false;
  /// For text that players write, whose words may be of any length.
  bool breakLongWords = false;
  /// Wrap on the next frame.
  bool breakLine = true;

  void BreakNow();
  void TextChanged() { BreakNow(); }

private:
  void Start() override { Wrap(); }
  void Update() override;
  void Wrap();
  void WrapTo(float lineWidth);

  std::string whole, wrapped;  ///< The text as it was set, and as it is shown.
};
