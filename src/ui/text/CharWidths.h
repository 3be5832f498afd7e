#pragma once

#include "engine/Engine.h"

/// The world widths of characters as one text object draws them, each measured once.
class CharWidths {
public:
  float Of(Text& text, char32_t character);
  float Of(Text& text, std::u32string_view characters);
  /// For when the text's scale has changed.
  void Forget() { widths.clear(); }

private:
  std::unordered_map<char32_t, float> widths;
};
