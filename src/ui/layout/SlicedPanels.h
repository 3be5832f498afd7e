#pragma once

#include "engine/Engine.h"

/// Gives its object a quad whose border keeps its size while the middle stretches. After a change of
/// scale or size, the object is sent "Calculate".
class MUI_setup_SliceCorners : public Component {
public:
  /// The border, as fractions of the texture.
  float marginU = 0.2f;
  float marginV = 0.2f;
  /// The size of the whole texture in the parent's units.
  float borderScale = 3;
  float maxBorderScale = 2;
  bool emptyCenter = false;
  /// The quad before the object's scale. Sizing a panel with this leaves its children unstretched.
  Vec2 size{1, 1};

  void Calculate();

private:
  void Start() override { Calculate(); }
};

/// The same for a bar: its two ends keep the texture's proportions.
class MUI_setup_SliceSides : public Component {
public:
  float margin = 0.2f;

  void Calculate();

private:
  void Start() override { Calculate(); }
};
