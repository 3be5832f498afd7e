#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/Screen.h"

class Texture;
struct SDL_Window;

/// The desktop window and its OpenGL ES context. The frame is drawn elsewhere, at the screen's size, and
/// scaled into the window, so going full screen never changes the display's mode.
class Window {
public:
  /// Throws, with one sentence for the player.
  Window(const std::string& title, Resolution size, bool fullScreen, bool headless);
  ~Window();

  /// The window, if one is open that a player can see.
  static Window* Shown();
  /// Differs from one context to the next; 0 while there is none.
  static int ContextNumber();

  void SetIcon(const Texture& picture);
  /// Minimised, so that nobody can see it.
  bool IsHidden() const;
  void Resize(Resolution size, bool fullScreen);
  Resolution PixelSize() const;
  /// Shows the framebuffer that is bound for reading.
  void Present(Resolution picture);
  Vec2 ToPicture(Vec2 windowPoint, Resolution picture) const;

  float Dpi() const;
  int RefreshRate() const;
  int Display() const;
  /// What the desktop's panels leave free of the display.
  Resolution RoomOnDisplay() const;
  /// The largest usual size that fits there with its border, and that can be drawn without a graphics card if need be.
  static Resolution SizeFor(Resolution room, bool software);
  /// At least one.
  std::vector<Resolution> Displays() const;
  /// Those that have room for the screens.
  std::vector<Resolution> DisplayModes() const;
  void MoveToDisplay(int index);

private:
  /// Where a picture lies in the window's pixels: as large as fits, centred.
  Rect AreaOf(Resolution picture) const;

  std::unique_ptr<SDL_Window, void (*)(SDL_Window*)> window;
  std::unique_ptr<void, void (*)(void*)> context;
};
