#pragma once

#include "engine/Engine.h"

/// Measures a text object and wraps its text to a width, in world units.
class TextSize {
public:
  explicit TextSize(Text* textMesh);

  float width() const;
  float height() const;
  float GetTextWidth(std::string_view text) const;

  /// Rewrites the text with line feeds. A text that fits on one line is left alone.
  void FitToWidth(float wantedWidth, bool removeLineBreaks = false, bool removeSingleLineBreaks = false,
                  int leaveFirstNbreaks = 0, bool justifyLines = false);
  /// Puts line feeds inside the words that are too wide for a line of their own, which `FitToWidth` leaves whole.
  void BreakLongWords(float wantedWidth);

  /// Turns line feeds into spaces, but for the first few.
  static std::string RemoveLineBreaks(std::string text, int leaveFirstNbreaks);
  /// The same, but paragraph breaks stay.
  static std::string RemoveSingleLineBreaks(std::string text, int leaveFirstNbreaks);
  static bool IsCHchar(char32_t character) { return character > 255; }

private:
  std::u32string wrapLine(const std::u32string& line, float wantedWidth, bool justify) const;
  std::u32string JustifyLine(std::vector<std::u32string> words, float freeWidth) const;

  Ref<Text> textMesh;
};
