#pragma once

#include "engine/Engine.h"

/// A group of small things that is merged into one mesh, and left undrawn while the camera is far away.
class LOD : public Component {
public:
  void HideChilds();
  void ShowChilds();

private:
  void Start() override;
  void Update() override;

  bool hidden = false;
  Ref<Renderer> r;
};
