#pragma once

#include "engine/Engine.h"

/// The denser growth of a small island, which is its parent until it has planted it: pictures without shadows, which
/// it turns towards the camera itself.
class PalmGenerator_noshadow : public Component {
public:
  struct Palm {
    Vec3 foot;  ///< From the generator.
    float size = 0;
    int kind = 0;
    float palmDist = 0;
  };

  float scaleMin = 8, scaleMax = 17;
  float spread = 15;
  std::vector<Palm> palms;  ///< Farthest first.

  void Generate();
  void Sort();
  void GenerateMesh();
  /// Turns the pictures towards `lastCamPos`.
  void UpdateMesh();

private:
  void Start() override { StartTask(StartYielded()); }
  void Update() override;
  Task StartYielded();
  Mesh& Foliage();

  bool ready = false;
  double time = 0;
  Vec3 lastCamPos, lastSortPos;
};
