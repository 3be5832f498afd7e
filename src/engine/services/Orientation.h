#pragma once

enum class Orientation { unknown, portrait, portraitUpsideDown, landscapeLeft, landscapeRight };

/// Which way up a handheld device is. On a desktop nothing reports it, and nothing turns the window.
struct Orientations {
  /// How the device is held.
  static inline Orientation device = Orientation::unknown;
  /// How the game wants its picture.
  static inline Orientation screen = Orientation::landscapeLeft;
};
