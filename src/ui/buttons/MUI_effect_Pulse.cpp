/*
 * Steps a pulse and a blink independently from Update, the pulse by scaling the object and the
 * blink by toggling the renderers below it.
 */
#include "ui/buttons/MUI_effect_Pulse.h"

#include "engine/render/Renderer.h"

COMPONENT(MUI_effect_Pulse, FIELDS(time, scale, startPulsing, blinkFrequency),
          MESSAGES(StartPulse, StopPulse, StartBlink, StartBlinkTime, StopBlink, SetRendererEnabled));

void MUI_effect_Pulse::Start() {
  localScale = object->LocalScale();
  pulse = startPulsing;
}

void MUI_effect_Pulse::Update() {
  // Undoes the game speed: at scale 2 a delta of 0.04 becomes 0.02 real seconds. The test also
  // avoids dividing by zero in a pause.
  const float seconds = Time::Scale() > 0 ? Time::Delta() / Time::Scale() : 0;
  if (pulse) StepPulse(seconds);
  if (blink) StepBlink(seconds);
}

void MUI_effect_Pulse::StepPulse(float seconds) {
  object->SetLocalScale(*localScale * scale.Evaluate(currentTime / time));
  currentTime = Repeat(currentTime + seconds, time);
}

void MUI_effect_Pulse::StepBlink(float seconds) {
  blinkCurrTime += seconds;
  if (blinkCurrTime >= blinkFrequency) {
    // Subtracting keeps the overshoot, so the rhythm doesn't drift with the frame rate.
    blinkCurrTime -= blinkFrequency;
    SetRendererEnabled(!isRendererEnabled);
  }
  if (blinkTime <= 0) return;
  blinkTime -= Time::Delta();
  if (blinkTime <= 0) StopBlink();
}

void MUI_effect_Pulse::StopPulse() {
  pulse = false;
  currentTime = 0;
  // The resting size is unknown until Start has run, so an earlier stop leaves the scale alone.
  if (localScale) object->SetLocalScale(*localScale);
}

void MUI_effect_Pulse::StartBlinkTime(float seconds) {
  blink = true;
  blinkTime = seconds;
  blinkCurrTime = 0;
}

void MUI_effect_Pulse::StopBlink() {
  blink = false;
  SetRendererEnabled(true);
}

void MUI_effect_Pulse::SetRendererEnabled(bool on) {
  isRendererEnabled = on;
  for (Renderer* renderer : object->GetAllInChildren<Renderer>(true)) renderer->Enable(on);
}
