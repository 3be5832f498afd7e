#pragma once

#include <string>

/// The keyboard that a phone slides up, as state shared between the game and the device. A desktop
/// has none, and leaves `supported` off.
struct TouchKeyboard {
  enum class Status { closed, active, done, cancelled };

  struct Options {
    bool email = false;
    bool secure = false;
    /// The game shows the text, in place of the keyboard's own input line.
    bool hideInputLine = false;
    std::string placeholder;
  };

  static inline bool supported = false;
  static Options options;
  /// The game opens and closes it; the device ends it with `done` or `cancelled`.
  static inline Status status = Status::closed;
  static inline std::string text;
};

inline TouchKeyboard::Options TouchKeyboard::options;
