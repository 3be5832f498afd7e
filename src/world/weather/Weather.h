#pragma once

#include "engine/Engine.h"
#include "ui/colour/eColorSetupMaterial.h"

/// The wind and the light of the scene. The values outlive a scene until the next one sets them.
/// The wind blows along this object's forward, and veers by a degree a second.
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

  float change = 2;  ///< Degrees still to veer; positive is clockwise.

  static void SetStorm(bool on);
  /// `newDir` points to where the wind comes from.
  static void SetWindDirection(Vec3 newDir);

  /// Ignores all but the host, and any turn that a host would not draw. `sender` is a network number.
  static void OnMultiplayerChangeWeatherWind(float setChange, int sender);
  /// Advances a match's wind generator and gives its next turn, in degrees.
  static float NextMatchTurn(uint32_t& holdRand);

private:
  void OnCreated() override;
  void Start() override { StartTask(StartYielded()); }
  void Update() override;
  static void SetWind(Quat heading);

  Task StartYielded();
  Task ChangeWind();
  Task VeerWithHost();
  Task VeerAsternOfPlayer();
  Task VeerAtRandom();
};
