#pragma once

#include "engine/Engine.h"

/// Joins the meshes below its object into one, with a sub-mesh for each material, and switches
/// their renderers off. An object named "x" is left out with all below it.
class MergeMesh : public Component {
public:
  bool mergeOnStart = false;
  /// Where the whole is usually seen from. Pieces far from there are merged in less detail.
  Ref<Object> viewpoint;

  void MergeMeshNow();

private:
  void Start() override;
};
