#pragma once

#include "engine/Engine.h"

/// Shrinks its object's text evenly until it fits a box; never enlarges it.
class MUI_setup_TextArea : public Component {
public:
  /// The box, in the parent's units.
  float W = 0.9f;
  float H = 1;

  void Calculate();
  void TextChanged();

private:
  void OnCreated() override;
  void Start() override { TextChanged(); }
  void Update() override;

  std::optional<Vec3> scaleOrg;
  /// Frames until the text is fitted once more, when wrapping and scaling have settled.
  int delay = 2;
};
