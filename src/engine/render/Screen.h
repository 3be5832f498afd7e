#pragma once

#include "engine/core/Math.h"

#include <string>
#include <vector>

struct Resolution {
  int width = 0;
  int height = 0;

  auto operator<=>(const Resolution&) const = default;
};

/// The game's window and the displays around it. Sizes are pixels, from the bottom left.
/// Without a window (tests) it still has a size, 1280 x 720 until it is set.
class Screen {
public:
  /// Frames a second that the game will not exceed; 0 or less leaves it to the display.
  static inline int targetFrameRate = 0;

  static int Width() { return size.width; }
  static int Height() { return size.height; }
  static Vec2 Size() { return Vec2(size.width, size.height); }
  /// The window's, or what was asked for in full screen: an upright one has bars above and below the picture.
  static Resolution Room() { return room; }
  static float Aspect() { return float(size.width) / float(size.height); }
  /// The part that no notch or rounded corner hides.
  static Rect SafeArea();
  /// 0 if unknown.
  static float Dpi();
  /// In hertz; 0 if unknown.
  static int RefreshRate();

  static bool IsFullScreen() { return fullScreen; }
  static void SetResolution(int width, int height, bool fullScreen);
  /// What the window's display offers, smallest first, each size once.
  static std::vector<Resolution> Resolutions();

  /// The native size of each display.
  static std::vector<Resolution> Displays();
  static int Display();
  static void MoveToDisplay(int index);

  /// Converts a position in a window event (points, from the top left) to screen pixels.
  static Vec2 FromWindowPoint(Vec2 point);

private:
  friend class Graphics;

  static void SetSize(Resolution wanted);

  static inline Resolution room{1280, 720}, size = room;
  static inline bool fullScreen = false;
};
