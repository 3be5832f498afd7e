#pragma once

#include "engine/Engine.h"

/// Cuts a one-line text that is too long for its place, and marks the cut.
class MUI_cut_TextArea : public Component {
public:
  /// In the parent's units.
  float W = 0.9f;
  std::string cutSuffix = "...";

  /// As much of a line as fits into `room`, in the label's own units.
  static std::string Cut(const Text& label, const std::string& line, float room, const std::string& suffix = "...");

  void Calculate();
  void TextChanged() { Calculate(); }

private:
  void Start() override { Calculate(); }
};
