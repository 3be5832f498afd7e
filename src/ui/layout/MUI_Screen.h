#pragma once

/// The size of the screen, in pixels.
class MUI_Screen {
public:
  static int width();
  static int height();
  /// Differs after any change of size.
  static int Checksum() { return width() + height() * 65536; }
};
