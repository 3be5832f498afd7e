/*
 * Sets the sign over its parent on Init, and looks once a second whether it should be drawn.
 */
#include "sea/hud/WarningSign.h"

#include "engine/render/Renderer.h"
#include "ui/settings/MUI_data.h"

COMPONENT(WarningSign, MESSAGES(Init));

namespace {

constexpr float kHeight = 0.25f;
constexpr float kOptionPeriod = 1;  // Seconds.

}  // namespace

void WarningSign::OnCreated() { r = object->GetInChildren<Renderer>(); }

void WarningSign::Init() {
  // Back to the parent's origin first, so that a repeated Init does not raise the sign further.
  object->SetLocalPosition(kZero);
  object->Move(kUp * kHeight);
  object->SetRotation(kNoRotation);
}

void WarningSign::Update() {
  if (Time::Now() < time) return;
  time = Time::Now() + kOptionPeriod;
  r->Enable(MUI_data::Get(eCheck::showHelpers));
}
