#pragma once

#include "engine/Engine.h"

/// Applies the graphics-quality slider to the sea: above the middle it mirrors the clouds and glitters, and near
/// the top it heaves.
class Quality : public Component {
public:
  static inline Color colorWater{0, 0, 0, 1};
  static inline Color colorWaterNoSurface{0, 0, 0, 1};
  static inline float quality = -1;  ///< 0 to 1; negative until first applied.

  Ref<Object> sea, seaBottom, seaSpecular;
  std::shared_ptr<Mesh> seaMeshLo, seaMeshHi;
  std::shared_ptr<Material> seaMatLo, seaMatHi;
  /// For drivers that fail `TestShader`.
  std::shared_ptr<Material> seaMatLo_MaliFix, seaMatHi_MaliFix, seaBottom_MaliFix;

  static bool WaterWaves() { return quality > 0.8f; }
  void UpdateQuality();

private:
  void OnCreated() override;
  void Start() override;
  void Update() override;

  Ref<Renderer> sr;
};
