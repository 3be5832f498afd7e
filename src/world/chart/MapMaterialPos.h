#pragma once

#include "engine/Engine.h"

/// Lays the coastlines and the grain of the paper on the chart's sheet, a square that reaches its scale from its
/// position each way. Both textures keep their place on the chart however the sheet is cut.
class MapMaterialPos : public Component {
public:
  /// The point of the coast texture under the chart's origin.
  Vec2 pos{-0.413f, 0.33f};
  /// Hundredths of that texture to two units of the chart.
  float mapScale = 1.5f;

  void UpdateMaterial() const;

private:
  void OnCreated() override { UpdateMaterial(); }
};
