#pragma once

#include "engine/Engine.h"

/// Shrinks its object's text evenly until it fits a box; never enlarges it.
class MUI_setup_TextArea : public Component {
public:
  /// The box, in the parent's units.
  float W = 0.9f;
  float H = 1;
  /// The designed scale, noted before the first shrinking.
  std::optional<Vec3> scaleOrg;

  void Calculate();
  void RestoreScale();
  /// Whether the text would still be higher than the box if it were made so small.
  bool IsTooTallAt(float scale) const;
  void TextChanged();

private:
  void Start() override { TextChanged(); }
  void Update() override;

  /// Frames until the text is fitted once more, when wrapping and scaling have settled.
  int delay = 2;
};
