#include "sea/controller/CloseWarning.h"

#include "engine/CloseRequest.h"
#include "sea/command/ShipControl.h"
#include "ui/UI.h"

COMPONENT(CloseWarning, FIELDS(question));

void CloseWarning::OnEnabled() {
  CloseRequest::askFirst = [self = Ref<CloseWarning>(this)] { return self && self->Ask(); };
}

bool CloseWarning::Ask() {
  const std::string warning = question->IsActiveSelf() ? "" : ShipControl::LeavingWarning();
  if (warning.empty()) return false;
  question->SetActive(true);
  UI::SetText(question->Find("Text"), warning);
  return true;
}
