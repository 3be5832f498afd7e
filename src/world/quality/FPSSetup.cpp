/*
 * Derives a limited and a high frame rate from the display and applies the one that the saved
 * setting names. Init fills the static rates, which UpdateFramerate and OnEnabled then read, so it
 * belongs before both. A click on either box goes through Choose, which saves, applies and redraws
 * the pair.
 */
#include "world/quality/FPSSetup.h"

#include "engine/render/Screen.h"
#include "engine/render/Text.h"
#include "frame/components/CloudSave_Checkbox.h"
#include "frame/platform/Platform.h"
#include "ui/settings/MUI_data.h"

COMPONENT(FPSSetup, FIELDS(checkboxLimited, checkboxHigh, textLimited, textHigh),
          MESSAGES(OnClickLimited, OnClickHigh));

namespace {

constexpr int kUsualRate = 60;
constexpr int kThriftyRate = 30;

bool IsHandheld() {
  return (Platform::android || Platform::iOS) && !Platform::google_4_PC() && !Platform::google_ChromeOS();
}

}  // namespace

void FPSSetup::Init() {
  const int refresh = Screen::RefreshRate();
  // Each rate should divide the display's, or frames come unevenly.
  const bool suitsUsualRate = refresh < 1 || refresh % kUsualRate == 0;
  // At 120 Hz a handheld gets 30 and 60, at 90 Hz 30 and 90.
  if (IsHandheld()) {
    valLimited = kThriftyRate;
    valHigh = suitsUsualRate ? kUsualRate : refresh;
  } else if (refresh < 1) {
    valLimited = kUsualRate;
    valHigh = 2 * kUsualRate;
  } else {
    // Gives 30 and 60 at 60 Hz, 60 and 120 at 120 Hz, 72 and 144 at 144 Hz.
    valLimited = refresh <= kUsualRate ? kThriftyRate : suitsUsualRate ? kUsualRate : refresh / 2;
    valHigh = refresh;
  }
  Log::Info("FPSSetup Init currentResolution.refreshRate={} valLimited={} valHigh={}", refresh, valLimited, valHigh);
  UpdateFramerate();
}

void FPSSetup::UpdateFramerate() {
  if (!MUI_data::ready) MUI_data::Load();
  Screen::targetFrameRate = MUI_data::Get(eCheck::highFPS) ? valHigh : valLimited;
  Log::Info("FPSSetup UpdateFramerate {}", Screen::targetFrameRate);
}

void FPSSetup::OnEnabled() {
  textLimited->text = std::to_string(valLimited);
  textHigh->text = std::to_string(valHigh);
  ShowChoice();
}

// The setting stores the high rate, so this box is read inverted; unticking either box picks the
// other rate.
void FPSSetup::OnClickLimited() { Choose(!checkboxLimited->isChecked()); }

void FPSSetup::OnClickHigh() { Choose(checkboxHigh->isChecked()); }

void FPSSetup::Choose(bool high) {
  MUI_data::Set(eCheck::highFPS, high);
  MUI_data::Save();
  UpdateFramerate();
  ShowChoice();
}

void FPSSetup::ShowChoice() {
  checkboxHigh->SetChecked(MUI_data::Get(eCheck::highFPS));
  checkboxLimited->SetChecked(!MUI_data::Get(eCheck::highFPS));
}
