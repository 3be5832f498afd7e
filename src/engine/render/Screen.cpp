/*
 * Keeps the size of the picture and passes display requests on to the window while one is shown.
 * Without a window the queries fall back on fixed answers, such as one display of 1920 by 1080,
 * and moving to another display does nothing.
 */
#include "engine/render/Screen.h"

#include "engine/render/gl/Window.h"

Rect Screen::SafeArea() { return {0, 0, float(size.width), float(size.height)}; }

float Screen::Dpi() { return Window::Shown() ? Window::Shown()->Dpi() : 0; }

int Screen::RefreshRate() { return Window::Shown() ? Window::Shown()->RefreshRate() : 0; }

void Screen::SetResolution(int width, int height, bool wantFullScreen) {
  const Resolution wanted{std::max(width, 1), std::max(height, 1)};
  SetSize(wanted);
  fullScreen = wantFullScreen;
  if (Window* window = Window::Shown()) window->Resize(wanted, fullScreen);
}

/// On an upright display the picture has bars above and below, for the screens need the width.
void Screen::SetSize(Resolution wanted) {
  constexpr float kLeastAspect = 1.25f;
  room = wanted;
  // The height is cut until the width is at least 1.25 times as much: 1000 by 2000 gives a picture
  // of 1000 by 800, while `room` keeps the full size.
  size = {room.width, std::min(room.height, std::max(int(float(room.width) / kLeastAspect), 1))};
}

std::vector<Resolution> Screen::Resolutions() {
  // The picture is scaled to the display, so the usual sizes work whatever modes it has.
  std::vector<Resolution> sizes{{1024, 768}, {1280, 720}, {1366, 768}, {1600, 900}, {1920, 1080}, {2560, 1440}};
  if (const Window* window = Window::Shown()) std::ranges::copy(window->DisplayModes(), std::back_inserter(sizes));
  const Resolution native = Displays()[Display()];
  std::erase_if(sizes, [&](Resolution each) { return each.width > native.width || each.height > native.height; });
  std::ranges::sort(sizes);
  // `unique` drops only equal neighbours, so the list must be sorted by now.
  sizes.erase(std::unique(sizes.begin(), sizes.end()), sizes.end());
  return sizes;
}

std::vector<Resolution> Screen::Displays() {
  constexpr Resolution kImaginedDisplay{1920, 1080};
  return Window::Shown() ? Window::Shown()->Displays() : std::vector{kImaginedDisplay};
}

int Screen::Display() { return Window::Shown() ? Window::Shown()->Display() : 0; }

void Screen::MoveToDisplay(int index) {
  if (Window* window = Window::Shown()) window->MoveToDisplay(index);
}

Vec2 Screen::FromWindowPoint(Vec2 point) {
  // Without a window only y turns over: in a picture 800 high, 10 becomes 790.
  return Window::Shown() ? Window::Shown()->ToPicture(point, size) : Vec2(point.x, float(size.height) - point.y);
}
