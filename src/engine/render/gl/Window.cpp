/*
 * Owns the SDL window and its OpenGL ES context, and copies finished pictures to the screen. A
 * picture may differ in size from the window: `AreaOf` fits it in with bars around it, and both
 * `Present` and `ToPicture` go by that area, so the pointer agrees with what is shown. The rest
 * chooses sizes and displays, with a fallback for when SDL cannot tell.
 */
#include "engine/render/gl/Window.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <fmt/core.h>

#include <stdexcept>

#include "engine/render/Texture.h"

namespace {

/// The screens need this much, and it still fits under the title bar on a display of 768 lines.
constexpr Resolution kSmallestWindow{1024, 700};

// From large to small, because `SizeFor` takes the first that fits.
constexpr Resolution kFirstSizes[] = {{2560, 1440}, {1920, 1080}, {1600, 900}, {1280, 720}, {1024, 768}};
constexpr Resolution kBorder{16, 48};
constexpr int kWidestInSoftware = 1280;

Resolution InsideBorder(Resolution room, Resolution border = kBorder) {
  return {room.width - border.width, room.height - border.height};
}

/// As the desktop draws it; a guess until it has.
Resolution BorderOf(SDL_Window* window) {
  int top = 0, left = 0, bottom = 0, right = 0;
  const bool known = SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right) == 0 && top > 0;
  return known ? Resolution{left + right, top + bottom} : kBorder;
}

Window* shown = nullptr;
// This count never goes back, so a new context does not get the number of an earlier one.
// `contextNumber` is 0 while there is none.
int contextsMade = 0;
int contextNumber = 0;

[[noreturn]] void Fail(std::string_view need) {
  throw std::runtime_error(fmt::format("it needs {} ({}).", need, SDL_GetError()));
}

}  // namespace

// The order matters: SDL reads the hints when video starts, and the GL attributes when the window
// and its context are made. Throws if there is no display or no fitting driver.
Window::Window(const std::string& title, Resolution size, bool fullScreen, bool headless)
    : window(nullptr, SDL_DestroyWindow), context(nullptr, SDL_GL_DeleteContext) {
  if (headless) {
    // The override makes this win over a driver named in the environment.
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    // SDL would make events of them, which nobody reads here.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  }
  // The older way ends the program by itself, with a message for programmers, when there is no driver.
  SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail("a display");
  // Left to itself on a machine without a desktop, SDL would run the game where nobody can see it.
  if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
    // `Fail` quotes SDL's last error, and here SDL itself has reported none.
    SDL_SetError("no desktop was found");
    Fail("a display");
  }
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  // The window needs no depth buffer, as it only receives finished pictures from `Present`.
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
    SDL_GL_SetAttribute(channel, 8);
  const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | (fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  window.reset(
      SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.width, size.height, flags));
  // Without a window the context stays null too, so one check covers both failures.
  if (window) context.reset(SDL_GL_CreateContext(window.get()));
  if (!context) Fail("a graphics driver for OpenGL ES 3.0");
  if (!headless) {
    const Resolution room = RoomOnDisplay();
    // On a display smaller than the least size, the display sets the limit.
    SDL_SetWindowMinimumSize(window.get(), std::min(room.width, kSmallestWindow.width),
                             std::min(room.height, kSmallestWindow.height));
  }
  SDL_GL_SetSwapInterval(1);
  contextNumber = ++contextsMade;
  if (!headless) shown = this;
}

// The context goes before the window that it was made for, and the video system last.
Window::~Window() {
  shown = nullptr;
  contextNumber = 0;
  context.reset();
  window.reset();
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Window* Window::Shown() { return shown; }

int Window::ContextNumber() { return contextNumber; }

void Window::SetIcon(const Texture& picture) {
  const int width = picture.Width(), height = picture.Height();
  std::vector<std::uint8_t> texels;
  // SDL wants the top row first, while the texture's rows count from the bottom.
  for (int y = height - 1; y >= 0; --y) {
    for (int x = 0; x < width; ++x) {
      const Color color = picture.GetPixel(x, y) * 255.0f;
      for (int channel = 0; channel < 4; ++channel) texels.push_back(std::uint8_t(RoundToInt(color[channel])));
    }
  }
  // The surface borrows the texels without copying them, so they must outlive it. They do, being
  // declared first.
  const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> icon(
      SDL_CreateRGBSurfaceWithFormatFrom(texels.data(), width, height, 32, 4 * width, SDL_PIXELFORMAT_RGBA32),
      SDL_FreeSurface);
  if (icon) SDL_SetWindowIcon(window.get(), icon.get());
}

bool Window::IsHidden() const { return SDL_GetWindowFlags(window.get()) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN); }

// In full screen the window takes the desktop's resolution, and `size` is not used.
void Window::Resize(Resolution size, bool fullScreen) {
  // Has to be asked before the mode changes, as leaving full screen may put the window on another
  // display.
  const int display = Display();
  SDL_SetWindowFullscreen(window.get(), fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  if (fullScreen) return;
  // A maximised window would not take a new size.
  SDL_RestoreWindow(window.get());
  // Out of full screen, SDL puts it back where it was last a window.
  MoveToDisplay(display);
  // It may come from a larger display, and its title must stay within reach.
  const Resolution room = InsideBorder(RoomOnDisplay(), BorderOf(window.get()));
  SDL_SetWindowSize(window.get(), std::min(size.width, room.width), std::min(size.height, room.height));
  // Centres it again, now by its new size.
  MoveToDisplay(display);
  // It was left maximised.
  if (size.width >= room.width && size.height >= room.height) SDL_MaximizeWindow(window.get());
}

Resolution Window::PixelSize() const {
  Resolution size;
  SDL_GL_GetDrawableSize(window.get(), &size.width, &size.height);
  // At least one pixel each way, so that `AreaOf` has no empty side to scale to.
  return {std::max(size.width, 1), std::max(size.height, 1)};
}

// The largest area of the picture's shape that fits, in the middle. A picture of 1280x720 in
// 1920x1200 pixels is scaled by 1.5 to 1920x1080, with bars of 60 above and below.
Rect Window::AreaOf(Resolution picture) const {
  const Resolution pixels = PixelSize();
  const float scale = std::min(float(pixels.width) / picture.width, float(pixels.height) / picture.height);
  const float width = std::round(picture.width * scale), height = std::round(picture.height * scale);
  return {std::floor((pixels.width - width) / 2), std::floor((pixels.height - height) / 2), width, height};
}

// Copies from whatever is bound as the read framebuffer, since only the drawing side is bound
// here. Clearing and copying both obey the scissor, so no clip may be left on.
void Window::Present(Resolution picture) {
  const Rect area = AreaOf(picture);
  const bool exact = picture == PixelSize();
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  // An exact picture covers the whole window, so there are no bars to blacken.
  if (!exact) {
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
  }
  glBlitFramebuffer(0, 0, picture.width, picture.height, int(area.x), int(area.y), int(area.x + area.width),
                    int(area.y + area.height), GL_COLOR_BUFFER_BIT, exact ? GL_NEAREST : GL_LINEAR);
  // Drawing in software to a display that has gone away takes the best part of a minute; this notices it at once.
  SDL_PumpEvents();
  SDL_GL_SwapWindow(window.get());
}

// Turns y over, as windows count from the top and pictures from the bottom. With 1280x720 shown in
// 1920x1200, the point (960, 300) lies 1200 - 300 - 60 = 840 up the area, which gives (640, 560).
// Points on the bars fall outside the picture.
Vec2 Window::ToPicture(Vec2 windowPoint, Resolution picture) const {
  const Rect area = AreaOf(picture);
  const Vec2 inArea(windowPoint.x - area.x, float(PixelSize().height) - windowPoint.y - area.y);
  return inArea / Vec2(area.width, area.height) * Vec2(picture.width, picture.height);
}

// 0 when it is not known.
float Window::Dpi() const {
  float dpi = 0;
  return SDL_GetDisplayDPI(Display(), nullptr, nullptr, &dpi) == 0 ? dpi : 0;
}

int Window::RefreshRate() const {
  SDL_DisplayMode mode{};
  return SDL_GetCurrentDisplayMode(Display(), &mode) == 0 ? mode.refresh_rate : 0;
}

// SDL answers with a negative number on failure, which becomes the first display.
int Window::Display() const { return Clamp(SDL_GetWindowDisplayIndex(window.get()), 0, int(Displays().size()) - 1); }

Resolution Window::RoomOnDisplay() const {
  SDL_Rect area;
  // The usable bounds leave out such things as a taskbar; without them the whole display counts.
  if (SDL_GetDisplayUsableBounds(Display(), &area) != 0) return Displays()[Display()];
  return {area.w, area.h};
}

// A room of 1920x1040 leaves 1904x992 inside the border, so 1600x900 is chosen, or 1280x720 in
// software. If no listed size fits, the window fills the room.
Resolution Window::SizeFor(Resolution room, bool software) {
  const Resolution inside = InsideBorder(room);
  for (const Resolution& size : kFirstSizes) {
    if (software && size.width > kWidestInSoftware) continue;
    if (size.width <= inside.width && size.height <= inside.height) return size;
  }
  return inside;
}

std::vector<Resolution> Window::Displays() const {
  std::vector<Resolution> displays;
  SDL_DisplayMode mode;
  while (SDL_GetDesktopDisplayMode(int(displays.size()), &mode) == 0) displays.push_back({mode.w, mode.h});
  // Keeps the list from being empty, on which `Display` and `RoomOnDisplay` rely.
  if (displays.empty()) displays.push_back(PixelSize());
  return displays;
}

std::vector<Resolution> Window::DisplayModes() const {
  std::vector<Resolution> modes;
  SDL_DisplayMode mode;
  const int display = Display();
  while (SDL_GetDisplayMode(display, int(modes.size()), &mode) == 0) modes.push_back({mode.w, mode.h});
  // Small modes are removed only after the loop, because the length of the list serves as the
  // index of the next mode. Modes that differ only in their refresh rate give the same size more
  // than once.
  std::erase_if(modes, [](Resolution size) {
    return size.width < kSmallestWindow.width || size.height < kSmallestWindow.height;
  });
  return modes;
}

void Window::MoveToDisplay(int index) {
  if (index < 0 || index >= int(Displays().size())) return;
  // Full screen is left for the move and put back after it, so that it takes hold on the new
  // display.
  const Uint32 fullScreen = SDL_GetWindowFlags(window.get()) & SDL_WINDOW_FULLSCREEN_DESKTOP;
  SDL_SetWindowFullscreen(window.get(), 0);
  SDL_SetWindowPosition(window.get(), SDL_WINDOWPOS_CENTERED_DISPLAY(index), SDL_WINDOWPOS_CENTERED_DISPLAY(index));
  SDL_SetWindowFullscreen(window.get(), fullScreen);
}
