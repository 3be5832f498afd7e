#pragma once

#include "engine/Engine.h"

/// Tries out, once at start-up, what the sea's shaders ask of the graphics driver. Some drivers draw black instead
/// of reporting an error; they get plainer materials. It needs a camera that looks at the probe.
class TestShader : public Component {
public:
  static inline bool useMaliFix = false;

  static bool IsFailure(Color probe) { return !(probe.r + probe.g + probe.b > 0.1f); }

private:
  void Start() override;
};
