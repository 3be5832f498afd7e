#pragma once

#include "engine/Engine.h"

class Ship;

/// The sweeps of a galley. They pull in time while she has way on, and lie level when she stops.
class Oars : public Component {
public:
  /// One oar about its thole, reaching along x.
  std::shared_ptr<Mesh> oar;
  /// Those of the starboard side; the port side mirrors them.
  std::vector<Vec3> tholes;
  float dipDegrees = 20;  ///< Puts a blade in the water.

private:
  void Start() override;
  void Update() override;
  void Pose();

  Ref<Ship> ship;
  std::shared_ptr<Mesh> banks;
  float stroke = 0;  ///< Radians.
  float effort = 0;  ///< 0 at rest, 1 when pulling.
};
