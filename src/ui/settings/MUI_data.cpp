/*
 * Holds the settings in static arrays indexed by the enums, and converts them to and from one
 * preferences string of three parts: option flags, sliders and custom colours. At creation
 * MUI_Init either loads that string or sets the defaults and sends its message. Load sets the
 * defaults first and then overwrites what the string contains, so a shorter string leaves the
 * remaining options and sliders at their defaults. Setters change memory only, until Save writes
 * everything.
 */
#include "ui/settings/MUI_data.h"

#include "engine/render/Screen.h"
#include "engine/services/Prefs.h"
#include "frame/platform/Platform.h"
#include "ui/UI.h"

COMPONENT(MUI_data, MESSAGES(Click, Save));
COMPONENT(MUI_Init, FIELDS(objectToCall, functionToCall));

namespace {

/// Above this the high frame rate costs more than a first-time player would want to pay.
constexpr int kOrdinaryRefreshRate = 60;
constexpr float kLowestSensitivity = 0.3f;

// Options not listed here start switched on, except `highFPS`, which Init decides by platform and
// screen.
constexpr eCheck kOffByDefault[] = {eCheck::autoFire,
                                    eCheck::controlAcc,
                                    eCheck::showKbdSteeringWheel,
                                    eCheck::showScreenshotButtonInPorts,
                                    eCheck::allFlagsPirates,
                                    eCheck::allFlagsHome,
                                    eCheck::freelanceSmugglersFlag,
                                    eCheck::netShipsFromAllPorts,
                                    eCheck::netOnlySelectedShips,
                                    eCheck::autoFPS,
                                    eCheck::autoSailSymbols,
                                    eCheck::autoTranslateChat,
                                    eCheck::useColorSetup,
                                    eCheck::useCustomColorSetup,
                                    eCheck::customColorSetupSeparateTimeOfDays};

std::array<bool, MUI_data::countB> statesB{};
std::array<float, MUI_data::countF> statesF{};
std::array<bool, MUI_data::countNS> statesNS{};

// The version is part of the key, so raising `verNum` leaves older strings unread and players
// start from the defaults.
std::string PrefsKey() { return fmt::format("MUI_data{}", MUI_data::verNum); }

bool HighFrameRateByDefault() {
  // Asked before the mobile test, so that these get the high rate even where `android` is set too.
  if (Platform::google_4_PC() || Platform::google_ChromeOS()) return true;
  if (Platform::android || Platform::iOS) return false;
  const int rate = Screen::RefreshRate();
  // A rate of 60 gives true; 144, or an unknown rate of 0, gives false.
  return rate > 0 && rate <= kOrdinaryRefreshRate;
}

/// The middle of the slider is 1.
float Sensitivity(float value) {
  // Two straight lines that meet at 1: 0 gives 0.3, 0.25 gives 0.65, 0.5 gives 1 and 1 gives 2.
  return value < 0.5f ? kLowestSensitivity + 2 * value * (1 - kLowestSensitivity) : 2 * value;
}

void ReadOptions(std::string_view flags) {
  // Flags are matched by position, so a new option belongs at the end of the enum, before `num`;
  // elsewhere it would shift the meaning of stored strings.
  for (size_t i = 0; i < std::min(flags.size(), statesB.size()); ++i) statesB[i] = flags[i] == '1';
}

/// Some devices have stored these with a decimal comma.
void ReadSliders(std::string_view text) {
  // The values are separated by `x`, which leaves the comma free to be read as a decimal point:
  // `0,6x1` gives 0.6 and 1.
  const std::vector<std::string> values = Str::Split(Str::Replace(text, ",", "."), 'x');
  for (size_t i = 0; i < std::min(values.size(), statesF.size()); ++i) {
    statesF[i] = Str::ParseFloat(values[i]).value_or(0);
  }
}

}  // namespace

bool MUI_data::Get(eCheck option) { return statesB.at(size_t(option)); }

void MUI_data::Set(eCheck option, bool on) {
  // An option outside the list is ignored here, whereas Get throws for it.
  if (size_t(option) < statesB.size()) statesB[size_t(option)] = on;
}

float MUI_data::GetFloat(eSlider slider) { return statesF.at(size_t(slider)); }

void MUI_data::SetFloat(eSlider slider, float value) { statesF.at(size_t(slider)) = Clamp01(value); }

float MUI_data::GetZoomSensitivity() { return Sensitivity(GetFloat(eSlider::zoomSensitivity)); }

float MUI_data::GetAccelerometerSensitivity() { return Sensitivity(GetFloat(eSlider::accelerometerSensitivity)); }

bool MUI_data::GetNS(eCheckNotSaved option) { return statesNS.at(size_t(option)); }

void MUI_data::SetNS(eCheckNotSaved option, bool on) {
  if (size_t(option) < statesNS.size()) statesNS[size_t(option)] = on;
}

void MUI_data::Init() {
  // Fills first and then sets the exceptions; the unsaved options are not touched.
  statesB.fill(true);
  for (const eCheck option : kOffByDefault) Set(option, false);
  Set(eCheck::highFPS, HighFrameRateByDefault());

  statesF.fill(1);
  SetFloat(eSlider::volumeNature, 0.6f);
  SetFloat(eSlider::zoomSensitivity, 0.5f);
  SetFloat(eSlider::accelerometerSensitivity, 0.5f);
}

bool MUI_data::CanLoad() { return Prefs::HasKey(PrefsKey()); }

void MUI_data::Load() {
  Init();
  ready = true;
  const std::string stored = Prefs::GetString(PrefsKey());
  if (stored.empty()) return;

  std::vector<std::string> sections = Str::Split(stored, '|');
  // Guarantees three parts to index, even if the string has fewer.
  sections.resize(3);
  ReadOptions(sections[0]);
  ReadSliders(sections[1]);
  LoadCustomColorSetupFromString(sections[2]);
  // Comes after reading, so that a stored 1 does not switch this on where it does not apply.
  if (!Platform::mobile || Platform::google_4_PC()) Set(eCheck::controlAcc, false);
}

void MUI_data::Save() {
  std::string options;
  for (const bool on : statesB) options += on ? '1' : '0';
  std::vector<std::string> sliders;
  for (const float value : statesF) sliders.push_back(Str::FromFloat(value));
  Prefs::SetString(PrefsKey(), options + "|" + Str::Join(sliders, "x") + "|" + GetCustomColorSetupAsString());
  Prefs::Save();
}

std::string MUI_data::GetCustomColorSetupAsString() {
  // The count leads, then each list after a `!` with its values split by `;`, as in `2!a;b!c;d`.
  // No lists give `0`.
  std::string text = std::to_string(customColorSetup.size());
  for (const std::vector<float>& setup : customColorSetup) {
    std::vector<std::string> values;
    for (const float value : setup) values.push_back(Str::FromFloat(value, 2));
    text += "!" + Str::Join(values, ";");
  }
  return text;
}

void MUI_data::LoadCustomColorSetupFromString(std::string_view text) {
  customColorSetup.clear();
  const std::vector<std::string> setups = Str::Split(text, '!');
  // The leading count must match the lists that follow. A string cut short fails this and leaves
  // no custom colours, as the old ones are already cleared.
  if (Str::ParseInt(setups[0]) != int(setups.size()) - 1) return;
  for (size_t i = 1; i < setups.size(); ++i) {
    std::vector<float>& setup = customColorSetup.emplace_back();
    // An unreadable value becomes 0, which keeps the later ones in their places.
    for (const std::string& value : Str::Split(setups[i], ';')) setup.push_back(Str::ParseFloat(value).value_or(0));
  }
}

void MUI_Init::OnCreated() {
  if (MUI_data::CanLoad()) return MUI_data::Load();
  // Nothing is saved here, so until something calls Save the next start counts as the first one
  // too. Init alone does not set `ready`.
  MUI_data::Init();
  if (objectToCall) objectToCall->SendRequired(functionToCall);
}

void MUI_Init::Verify() const { UI::VerifyMessage(*this, objectToCall, functionToCall); }
