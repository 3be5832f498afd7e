#pragma once

#include "engine/Engine.h"
#include "ui/settings/DisplayChoice.h"

class CloudSave_Checkbox;

/// A row of the display window: a label, a value, and arrows that turn grey at the ends.
struct SteppedRow {
  Ref<Object> row;
  Ref<Text> value;
  Ref<Object> prev, next;
  Ref<Object> prev_off, next_off;

  void Show(const std::string& text, int index, int count) const;
};

/// The display window. Full screen, size and quality are collected and applied together; another
/// monitor is stored and the game quits, to start there next time.
class WindowSettingsResolution : public Component {
public:
  Ref<Object> fullScreenRow;
  Ref<CloudSave_Checkbox> checkboxFullScreen;
  SteppedRow resolution;
  SteppedRow monitor;
  SteppedRow quality;
  Ref<Object> buttonApplyResolution;

  void OnSwitchFullscreen();
  void OnPrevResolution() { StepResolution(-1); }
  void OnNextResolution() { StepResolution(1); }
  void OnPrevMonitor() { SwitchMonitor(choice.monitor - 1); }
  void OnNextMonitor() { SwitchMonitor(choice.monitor + 1); }
  void SwitchMonitor(int newIndex);
  void OnPrevQuality() { StepQuality(-1); }
  void OnNextQuality() { StepQuality(1); }
  void OnApplyResolutionChanges();

private:
  void OnEnabled() override { ReadDisplay(); }
  void ReadDisplay();
  void FillResolutions();
  void StepResolution(int step);
  void StepQuality(int step);
  Task ChangeResolution();

  DisplayChoice choice;
  std::vector<Resolution> currentResolutions;  ///< Smallest first.
  int currentResolutionIndex = -1;
  bool resolutionChanged = false;  ///< Something waits for the apply button.
};
