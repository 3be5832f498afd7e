#pragma once

#include "engine/Engine.h"

/// Draws the eye to an object by pulsing its size or blinking it. Both keep their pace at any game
/// speed, and stand still in a pause.
class MUI_effect_Pulse : public Component {
public:
  /// Seconds for one pulse.
  float time = 3;
  /// The size over one pulse, from 0 to 1.
  Curve scale{{{0, 1}, {0.5f, 1.12f}, {1, 1}}};
  bool startPulsing = true;
  /// Seconds between on and off.
  float blinkFrequency = 0.5f;

  void StartPulse() { pulse = true; }
  void StopPulse();
  void StartBlink() { StartBlinkTime(0); }
  void StartBlinkTime(float seconds);
  void StopBlink();
  void SetRendererEnabled(bool on);

private:
  void Start() override;
  void Update() override;
  void StepPulse(float seconds);
  void StepBlink(float seconds);

  std::optional<Vec3> localScale;
  bool pulse = false;
  float currentTime = 0;
  bool blink = false;
  /// Scaled seconds left; 0 blinks until stopped.
  float blinkTime = 0;
  float blinkCurrTime = 0;
  bool isRendererEnabled = true;
};
