/*
 * Turns the sideways tilt of a handheld device into a steering value, provided that the device
 * suits it and the player has switched it on.
 */
#include "sea/command/Tilt.h"

#include "engine/input/Input.h"
#include "frame/platform/Platform.h"
#include "ui/settings/MUI_data.h"

bool Tilt::IsPossible() {
  if (!Platform::mobile || Platform::google_4_PC()) return false;
  return !Platform::google_ChromeOS() || Platform::ChromeOS_keyboard_folded();
}

bool Tilt::IsActive() { return IsPossible() && MUI_data::Get(eCheck::controlAcc); }

float Tilt::Deflection(float gain) {
  // With gain 2 and sensitivity 1, a reading of 0.3 gives 0.6, and 0.7 is cut from 1.4 to 1.
  return Clamp(Input::Acceleration().x * gain * MUI_data::GetAccelerometerSensitivity(), -1, 1);
}
