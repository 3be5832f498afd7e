#include "sea/controller/CloseWarning.h"

#include "engine/CloseRequest.h"
#include "sea/command/ShipControl.h"
#include "ui/UI.h"
#include "ui/widgets/MUI_Fade.h"

COMPONENT(CloseWarning, FIELDS(question));

void CloseWarning::OnEnabled() {
  CloseRequest::askFirst = [self = Ref<CloseWarning>(this)] { return self && self->Ask(); };
}

bool CloseWarning::Ask() {
  // Behind a curtain he has not read it yet.
  const bool answered = question->IsActiveSelf() && !MUI_Fade::IsCovering();
  const std::string warning = answered ? "" : ShipControl::LeavingWarning();
  if (warning.empty()) return false;
  question->SetActive(true);
  UI::SetText(question->Find("Text"), warning);
  return true;
}
