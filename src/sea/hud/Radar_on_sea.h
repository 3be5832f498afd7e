#pragma once

#include "engine/Engine.h"
#include "sea/hud/FreeWater.h"

class Fort;
class Ship;

/// Arrows on the water around the controlled ship that point to the other ships, the fort and the goal of a match. They
/// stay in the free part of the picture, wherever the camera looks.
class Radar_on_sea : public Component {
public:
  /// Cleared by a mission that defends a town, whose fort is no target.
  static inline bool showFort = true;

  /// From the centre of an ellipse to its rim, at an angle from the semi-axis `a`.
  static float ElipseR(float a, float b, float angle);
  /// How much farther out than usual a mark must lie in that direction to clear a long hull.
  static float HullClearance(const Ship& ship, Vec3 direction);

  std::vector<Ref<Object>> templates;  ///< By `eRadarColor`.

private:
  void Start() override;
  void Update() override;
  void Rebuild();
  Object* MakeMarker(int color);
  void PlaceShipMarkers(const Ship& own);
  void PlaceGoalMarkers(const Ship& own);
  void Place(Object& marker, const Ship& own, Vec3 target);

  std::vector<Ref<Ship>> ships;
  std::vector<Ref<Object>> icons;  ///< One for each of `ships`.
  Ref<Fort> fort;
  Ref<Object> iconFort, iconFinishPortAttack, iconTarget;
  double time = 0;  ///< Of the next rebuild.
  Vec3 pPos;
  FreeWater freeWater;
};
