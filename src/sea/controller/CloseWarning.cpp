/*
 * Holds back the closing of the game while something would be lost. OnEnabled installs a hook that
 * leads to Ask, and Ask opens the question if Warning returns a text. Update measures how long the
 * question could be read; after two seconds the next request goes through.
 */
#include "sea/controller/CloseWarning.h"

#include "engine/CloseRequest.h"
#include "engine/services/Prefs.h"
#include "frame/components/SaveTrouble.h"
#include "sea/command/ShipControl.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"

COMPONENT(CloseWarning, FIELDS(question, wayOut, atStake));

namespace {

constexpr float kReadingSeconds = 2;

}  // namespace

void CloseWarning::OnEnabled() {
  // The hook can outlive this component. The Ref then tests false and nothing holds up the
  // closing.
  CloseRequest::askFirst = [self = Ref<CloseWarning>(this)] { return self && self->Ask(); };
}

void CloseWarning::Verify() const { UI::VerifyKey(*this, atStake); }

std::string CloseWarning::Stake() const {
  if (!wayOut) return ShipControl::LeavingWarning();
  return wayOut->IsActiveSelf() ? "" : Trl::Get(atStake);
}

std::string CloseWarning::Warning() const {
  const std::string stake = Stake();  // In port, this saves.
  // A failed save takes precedence over the stake and is reported even when there is none.
  return Prefs::Save() ? stake : Trl::GetFormat("tExitUnsaved", SaveTrouble::Reason());
}

void CloseWarning::Update() {
  const bool readable = question->IsActiveSelf() && !MUI_Fade::IsCovering();
  // Real time, so it also runs while the game is paused. Hiding or covering the question starts it
  // again from 0.
  readSeconds = readable ? readSeconds + Time::RealDelta() : 0;
}

bool CloseWarning::Ask() {
  // Once he has had time to read, neither Stake nor the save is run again.
  const std::string warning = readSeconds < kReadingSeconds ? Warning() : "";
  if (warning.empty()) return false;
  question->SetActive(true);
  UI::SetText(question->Find("Text"), warning);
  return true;
}
