#pragma once

#include <functional>

/// The player's wish to close the game's window, by its X or a key of his desktop.
class CloseRequest {
public:
  /// Ends the program, unless the player is asked first.
  static void Make();
  /// Whether he has been asked instead. For another way out than the window's.
  static bool IsQuestioned() { return askFirst && askFirst(); }

  /// Tells whether it has put a question to him. Who sets it must expect to be called when its scene has gone.
  static inline std::function<bool()> askFirst;
};
