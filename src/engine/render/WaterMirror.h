#pragma once

#include "engine/scene/Component.h"

/// While one is enabled, the main camera first draws a small picture of the world as it looks from below y = 0, with
/// every material that sets "_Mirrored". A shader finds it in "_Mirror", clear where nothing stands, and the rows of
/// its projection in "_MirrorX", "_MirrorY" and "_MirrorW"; "_MirrorShown" is 1 when there is such a picture.
class WaterMirror : public Component {
public:
  static inline const WaterMirror* enabled = nullptr;

  /// The picture's height in pixels. Ripples hide how small it is.
  int lines = 240;
  /// Nothing is drawn in more detail than it has at this distance.
  float detailDistance = 0;

private:
  void OnEnabled() override { enabled = this; }
  void OnDisabled() override;
};
