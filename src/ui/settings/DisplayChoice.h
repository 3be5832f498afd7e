#pragma once

#include <array>
#include <string_view>

#include "engine/render/Screen.h"

/// How the player wants the game shown. It is kept in the preferences and applied at every start.
struct DisplayChoice {
  static constexpr std::array<std::string_view, 3> qualityNames = {"Low", "Medium", "High"};

  bool fullScreen = false;
  Resolution size;
  int monitor = 0;
  int quality = 0;

  /// What is in force now.
  static DisplayChoice Current();
  static void ApplyStored();

  /// Stores the choice and applies its quality. The screen is left as it is.
  void SaveResolutionToPrefs() const;
  /// Becomes full screen at the display's own size, unless the chosen size fits it.
  void FitTo(Resolution display);
};
