/*
 * Translates between slider positions and the numbers in MUI_data::customColorSetup, and flags
 * ColorSetup to apply each edit. UpdateCurrentSetup is the centre: on opening, on a reset and when
 * either option changes, it picks the setup to edit and loads the sliders from it. Edits go
 * straight into the stored setup, which is saved when the window is disabled. Stepping the time of
 * day leaves its request in static fields and reloads the level.
 */
#include "ui/colour/Window_CustomColorFX.h"

#include "engine/render/Text.h"
#include "frame/startup/LoadingLevel.h"
#include "match/MultiplayerGame.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/colour/ColorSetup.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Slider.h"
#include "world/scene/SceneBuilder.h"
#include "world/weather/Weather.h"

COMPONENT(Window_CustomColorFX, FIELDS(sliders, timeOfDayText, buttonNextTimeOfDay, buttonPrevTimeOfDay),
          MESSAGES(OnPrevTimeOfDay, OnNextTimeOfDay, ResetToDefault));

namespace {

using enum eColorSetupMaterial;

struct Range {
  float min, max;
};
constexpr Range kLights{0.7f, 1.5f};
constexpr Range kMidtones{0.1f, 0.9f};
constexpr Range kShadows{-0.2f, 0.2f};
constexpr Range kSaturation{0, 1.5f};
constexpr Range kTint{0, 1};
// In the order in which ColorSetup lists a setup's values, so one index serves the slider, its
// range and its value.
constexpr std::array<Range, ColorSetup::kValueCount> valuesScale = {
    kLights,  kLights,  kLights,     kMidtones, kMidtones, kMidtones, kShadows,
    kShadows, kShadows, kSaturation, kTint,     kTint,     kTint};

// StepTimeOfDay walks this list, whose order differs from the enum's; _none_ is not in it.
constexpr std::array timeOfDayOrder = {sunrise_on_the_horizon, misty_morning,   rainy_morning, midday,
                                       rainy_midday,           dark_storm,      afternoon,     red_sunset,
                                       cloudy_night,           cloudy_midnight, starry_night};

bool UsesCustom() { return MUI_data::Get(eCheck::useCustomColorSetup); }
bool UsesSeparate() { return MUI_data::Get(eCheck::customColorSetupSeparateTimeOfDays); }
bool CanStepTimeOfDay() { return UsesCustom() && UsesSeparate() && !MultiplayerGame::instance; }

/// The setup for the whole day starts out as noon's.
std::vector<float> BuiltInValues(eColorSetupMaterial setup) {
  return ColorSetup::GetColorSetupValuesFromStyle(setup == _none_ ? midday : setup);
}

std::vector<float>* CustomValues(eColorSetupMaterial setup) {
  auto& setups = MUI_data::customColorSetup;
  return size_t(setup) < setups.size() ? &setups[size_t(setup)] : nullptr;
}

}  // namespace

void Window_CustomColorFX::OnEnabled() {
  openOnLevelLoad = false;
  UpdateCurrentSetup();
}

void Window_CustomColorFX::Update() {
  // The two options are polled, so a change made to them while the window is open shows on the
  // next update.
  if (lastUseCustom != UsesCustom() || lastSeperate != UsesSeparate()) UpdateCurrentSetup();
}

void Window_CustomColorFX::OnDisabled() { MUI_data::Save(); }

void Window_CustomColorFX::ResetToDefault() {
  InitSettingsCustomSetupColor();
  UpdateCurrentSetup();
}

void Window_CustomColorFX::UpdateCurrentSetup() {
  lastUseCustom = UsesCustom();
  lastSeperate = UsesSeparate();
  // _none_ stands for the setup shared by the whole day, kept in slot 0.
  currentSetup = lastUseCustom && lastSeperate ? Weather::colorSetupMaterial : _none_;
  SetActive(buttonNextTimeOfDay, CanStepTimeOfDay());
  SetActive(buttonPrevTimeOfDay, CanStepTimeOfDay());
  // Has to come before UpdateSlidersVal, which reads these slots. Without custom colours the list
  // stays empty and the sliders show the built-in values.
  if (MUI_data::customColorSetup.empty()) InitSettingsCustomSetupColor();

  timeOfDayText->text = Trl::Get("tCustomColorFX_" + (currentSetup == _none_ ? "common" : EnumName(currentSetup)));
  UpdateSlidersVal();
  if (ColorSetup::instance) ColorSetup::instance->OnChangedCustomSetup();
}

void Window_CustomColorFX::InitSettingsCustomSetupColor() {
  // Cleared even when custom colours are off; UpdateCurrentSetup fills the empty list once they
  // are switched on.
  MUI_data::customColorSetup.clear();
  if (!UsesCustom()) return;
  // Slots are pushed in enum order, because CustomValues uses the enum value as the index.
  for (int setup = 0; setup < int(num); ++setup)
    MUI_data::customColorSetup.push_back(BuiltInValues(eColorSetupMaterial(setup)));
}

void Window_CustomColorFX::UpdateSlidersVal() {
  const std::vector<float>* custom = CustomValues(currentSetup);
  const std::vector<float> values = custom ? *custom : BuiltInValues(currentSetup);
  for (size_t i = 0; i < std::min({sliders.size(), values.size(), valuesScale.size()}); ++i) {
    // A light value of 0.9 in the range 0.7 to 1.5 puts the slider at 0.25, and OnSliderChanged
    // turns 0.25 back into 0.9.
    sliders[i]->SetCustomVal(InverseLerp(valuesScale[i].min, valuesScale[i].max, values[i]));
    sliders[i]->SetValChangedCallback(
        [this, i](auto*, float oldVal, float newVal) { OnSliderChanged(i, oldVal, newVal); });
  }
}

void Window_CustomColorFX::OnSliderChanged(size_t index, float oldVal, float newVal) {
  if (!UsesCustom()) {
    // With custom colours off there is nothing to edit, so the slider jumps back to where it was.
    sliders[index]->SetCustomVal(oldVal);
    return;
  }
  // Looked up afresh for each change, since a reset rebuilds the list and would leave a kept
  // pointer dangling.
  std::vector<float>* values = CustomValues(currentSetup);
  if (!values || index >= values->size()) return;
  (*values)[index] = Lerp(valuesScale[index].min, valuesScale[index].max, newVal);
  if (ColorSetup::instance) ColorSetup::instance->OnChangedCustomSetup();
}

eColorSetupMaterial Window_CustomColorFX::StepTimeOfDay(eColorSetupMaterial from, int dir) {
  // From starry_night, index 10, a step of 1 gives 11, past the end, and wraps to
  // sunrise_on_the_horizon; from there -1 wraps back. A style not in the list counts as index 11,
  // so -1 gives starry_night and 1 gives the first entry.
  const auto index = std::ranges::find(timeOfDayOrder, from) - timeOfDayOrder.begin() + dir;
  if (index < 0) return timeOfDayOrder.back();
  return index < std::ssize(timeOfDayOrder) ? timeOfDayOrder[index] : timeOfDayOrder.front();
}

void Window_CustomColorFX::OnPrevNextTimeOfDay(int dir) {
  if (!CanStepTimeOfDay()) return;
  if (!Player::IsInBaseOrTown()) {
    Mission_UI::MessageBox("tCustomColorFX_AvailableInTownOnly", false, {});
    return;
  }
  // Both requests are static, so they outlast this window when the level is reloaded, and they
  // must be set before the load begins.
  openOnLevelLoad = true;
  SceneBuilder::forceNextLoadColorSetup = StepTimeOfDay(currentSetup, dir);
  Scene::Load(LoadingLevel::levelGame);
}
