/*
 * Carries the display settings between the screen, the preferences and the graphics switches.
 * Current reads the size, monitor and mode from the screen but the quality from the preferences.
 * ApplyStored puts stored values into force, while SaveResolutionToPrefs stores a choice and
 * applies just its quality, so the caller has to set the screen.
 */
#include "ui/settings/DisplayChoice.h"

#include "engine/render/Graphics.h"
#include "engine/services/Prefs.h"
#include "frame/platform/Platform.h"

namespace {

constexpr std::string_view kModeKey = "DisplayMode";
constexpr std::string_view kWidthKey = "DisplayWidth";
constexpr std::string_view kHeightKey = "DisplayHeight";
constexpr std::string_view kMonitorKey = "DisplayMonitor";
constexpr std::string_view kQualityKey = "DisplayQuality";
constexpr int kFullScreenMode = 1;
constexpr int kWindowedMode = 3;

struct QualityLevel {
  bool antiAliasing;
  float detailDistanceScale;
};
// Indexed by the stored quality, in the order of `qualityNames`.
constexpr std::array<QualityLevel, DisplayChoice::qualityNames.size()> kLevels = {
    {{false, 0.6f}, {false, 1}, {true, 1}}};

/// An index that leads nowhere reads as the first.
int StoredIndex(std::string_view key, size_t count, int fallback) {
  const int index = Prefs::GetInt(key, fallback);
  return index >= 0 && index < int(count) ? index : 0;
}

// With nothing stored this is the last level, 2; a stored 7 gives 0.
int StoredQuality() { return StoredIndex(kQualityKey, kLevels.size(), int(kLevels.size()) - 1); }

void ApplyQuality(int level) {
  Graphics::antiAliasing = kLevels[level].antiAliasing;
  Graphics::detailDistanceScale = kLevels[level].detailDistanceScale;
}

}  // namespace

DisplayChoice DisplayChoice::Current() {
  return {.fullScreen = Screen::IsFullScreen(),
          .size = Screen::Room(),
          .monitor = Screen::Display(),
          .quality = StoredQuality()};
}

void DisplayChoice::ApplyStored() {
  ApplyQuality(StoredQuality());
  const Resolution stored{Prefs::GetInt(kWidthKey), Prefs::GetInt(kHeightKey)};
  // Without a usable stored size the screen is left alone, though the quality is already applied.
  if (stored.width <= 0 || stored.height <= 0) return;
  // Moves to the monitor before setting the size, and only if it is another one.
  if (const int monitor = StoredIndex(kMonitorKey, Screen::Displays().size(), 0); monitor != Screen::Display())
    Screen::MoveToDisplay(monitor);
  Screen::SetResolution(stored.width, stored.height, Prefs::GetInt(kModeKey) == kFullScreenMode);
}

void DisplayChoice::SaveResolutionToPrefs() const {
  // That store's windows are sized by the system.
  if (!Platform::winStore) {
    Prefs::SetInt(kModeKey, fullScreen ? kFullScreenMode : kWindowedMode);
    Prefs::SetInt(kWidthKey, size.width);
    Prefs::SetInt(kHeightKey, size.height);
    Prefs::SetInt(kMonitorKey, monitor);
  }
  Prefs::SetInt(kQualityKey, quality);
  ApplyQuality(quality);
  Prefs::Save();
}

void DisplayChoice::FitTo(Resolution display) {
  // A window needs room for its border.
  const bool fits = fullScreen ? size.width <= display.width && size.height <= display.height
                               : size.width < display.width && size.height < display.height;
  if (fits) return;
  fullScreen = true;
  size = display;
}
