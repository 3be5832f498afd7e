#pragma once

#include "engine/Engine.h"

/// The HUD's bar for the mortar's reload. Only in a match is that slow enough to show.
class MortarReloadProgress : public Component {
private:
  void OnCreated() override;
  void LateUpdate() override;

  Ref<Renderer> r;
};
