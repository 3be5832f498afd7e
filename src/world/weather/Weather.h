#pragma once

#include "engine/Engine.h"
#include "ui/colour/eColorSetupMaterial.h"

/// The wind and the light of the scene. The values outlive a scene until the next one sets them.
class Weather : public Component {
public:
  static inline Ref<Weather> instance;
  static inline Vec3 windDir{1, 0, 0};  ///< Where the wind blows to.
  static inline float windAngle = 0;    ///< The yaw of `windDir`, in degrees.
  static inline float windStrength = 1;
  static inline Vec3 sunDir{1, 0, 0};
  static inline Color sunColor{1, 1, 1, 1};
  static inline bool storm = false;
  static inline bool rain = false;
  static inline bool dark = false;
  static inline eColorSetupMaterial colorSetupMaterial = eColorSetupMaterial::_none_;

  static void SetStorm(bool on);
  /// `newDir` points to where the wind comes from.
  static void SetWindDirection(Vec3 newDir);
};
