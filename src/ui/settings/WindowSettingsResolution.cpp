/*
 * Edits a DisplayChoice through rows of arrows. ReadDisplay takes the state in force and finds its
 * size in the display's list; the handlers then change the choice or the index, and
 * FillResolutions redraws the rows from them. Changes wait behind the apply button, which stores
 * them, sets the screen and reads back the result. Two cases skip the button: another monitor,
 * which also quits the game, and quality where `winStore` is set.
 */
#include "ui/settings/WindowSettingsResolution.h"

#include "engine/render/Text.h"
#include "engine/services/Prefs.h"
#include "frame/components/CloudSave_Checkbox.h"
#include "frame/platform/Platform.h"
#include "ui/text/Trl.h"

RECORD(SteppedRow, FIELDS(row, value, prev, next, prev_off, next_off));
COMPONENT(WindowSettingsResolution,
          FIELDS(fullScreenRow, checkboxFullScreen, resolution, monitor, quality, buttonApplyResolution),
          MESSAGES(OnSwitchFullscreen, OnPrevResolution, OnNextResolution, OnPrevMonitor, OnNextMonitor, SwitchMonitor,
                   OnPrevQuality, OnNextQuality, OnApplyResolutionChanges));

namespace {

/// The window system takes a moment to answer with the size it granted.
constexpr int kResizeFrames = 3;

bool IsIndex(int index, size_t count) { return index >= 0 && index < int(count); }

std::string QualityName(int level) {
  const std::string name(DisplayChoice::qualityNames[level]);
  // Falls back to the plain English name if there is no translation.
  return Trl::Has("tSettingsQuality_" + name) ? Trl::Get("tSettingsQuality_" + name) : name;
}

}  // namespace

void SteppedRow::Show(const std::string& text, int index, int count) const {
  value->text = text;
  value->object->Send("TextChanged");
  // Each arrow and its grey twin are shown in turn. With a single entry, index 0 of 1, both ends
  // are grey.
  prev->SetActive(index > 0);
  prev_off->SetActive(index <= 0);
  next->SetActive(index < count - 1);
  next_off->SetActive(index >= count - 1);
}

void WindowSettingsResolution::ReadDisplay() {
  choice = DisplayChoice::Current();
  resolutionChanged = false;
  currentResolutions = Screen::Resolutions();
  // The list must not be empty, as the index below has to point at an entry.
  if (currentResolutions.empty()) currentResolutions = {choice.size};
  // A size that the display does not offer reads as its largest.
  const auto found = std::ranges::find(currentResolutions, choice.size);
  // If the size is not found, `found` is the end and the minimum picks the last entry: index 2 in
  // a list of three.
  currentResolutionIndex = int(std::min(found, currentResolutions.end() - 1) - currentResolutions.begin());
  FillResolutions();
}

void WindowSettingsResolution::FillResolutions() {
  fullScreenRow->SetActive(!Platform::winStore);
  resolution.row->SetActive(!Platform::winStore);
  monitor.row->SetActive(!Platform::winStore && !Platform::macOsStandalone && !Platform::linuxStandalone);

  // From here on the choice holds the listed size, which may differ from the one in force.
  choice.size = currentResolutions[currentResolutionIndex];
  checkboxFullScreen->SetChecked(choice.fullScreen);
  resolution.Show(fmt::format("{} x {}", choice.size.width, choice.size.height), currentResolutionIndex,
                  int(currentResolutions.size()));
  monitor.Show(Trl::GetFormat("tSettingsMonitorNameFormat", std::to_string(choice.monitor + 1)), choice.monitor,
               int(Screen::Displays().size()));
  quality.Show(QualityName(choice.quality), choice.quality, int(DisplayChoice::qualityNames.size()));
  buttonApplyResolution->SetActive(resolutionChanged);
}

void WindowSettingsResolution::OnSwitchFullscreen() {
  choice.fullScreen = !choice.fullScreen;
  // Set before FillResolutions, which shows the apply button according to it. Switching back does
  // not clear it.
  resolutionChanged = true;
  FillResolutions();
}

void WindowSettingsResolution::StepResolution(int step) {
  if (!IsIndex(currentResolutionIndex + step, currentResolutions.size())) return;
  currentResolutionIndex += step;
  resolutionChanged = true;
  FillResolutions();
}

void WindowSettingsResolution::StepQuality(int step) {
  if (!IsIndex(choice.quality + step, DisplayChoice::qualityNames.size())) return;
  choice.quality += step;
  // The resolution and full-screen rows are hidden here, so quality is stored and applied at once;
  // saving leaves out the screen values on this platform.
  if (Platform::winStore) {
    choice.SaveResolutionToPrefs();
  } else {
    resolutionChanged = true;
  }
  FillResolutions();
}

void WindowSettingsResolution::SwitchMonitor(int newIndex) {
  const std::vector<Resolution> displays = Screen::Displays();
  if (!IsIndex(newIndex, displays.size())) return;
  choice.monitor = newIndex;
  // Fits the choice to the new display before saving, so that the next start finds a size that
  // display can show. Other changes still waiting for the button are stored along with it.
  choice.FitTo(displays[newIndex]);
  Prefs::SetInt("OpenSettingsOnStart", 1);
  choice.SaveResolutionToPrefs();
  // Where the game is closed, it opens again.
  Screen::MoveToDisplay(newIndex);
  Screen::SetResolution(choice.size.width, choice.size.height, choice.fullScreen);
  App::Quit();
}

void WindowSettingsResolution::OnApplyResolutionChanges() {
  if (resolutionChanged) StartTask(ChangeResolution());
}

Task WindowSettingsResolution::ChangeResolution() {
  choice.SaveResolutionToPrefs();
  Screen::SetResolution(choice.size.width, choice.size.height, choice.fullScreen);
  co_await Frames(kResizeFrames);
  // Shows what the system granted rather than what was asked for, and hides the apply button
  // again.
  ReadDisplay();
}
