#include "world/quality/FPSSetup.h"

COMPONENT(FPSSetup);

void FPSSetup::Init() {
  // TODO
}

void FPSSetup::UpdateFramerate() {
  // TODO
}

void FPSSetup::OnEnabled() {
  // TODO
}

void FPSSetup::OnClickLimited(bool) {
  // TODO
}

void FPSSetup::OnClickHigh(bool) {
  // TODO
}
