#pragma once

#include "engine/Engine.h"

struct RayHit;

/// The trees of the island that is its parent: palms near the shore and forest higher up, each a picture with a shadow
/// at its foot, all in one mesh. The mesh is rebuilt as the camera travels, far trees first and fewer of them.
class PalmGenerator : public Component {
public:
  float scaleMin = 13, scaleMax = 18;
  float spread = 15;
  bool generateOnStart = true;

  std::vector<Vec3> palmPos;  ///< From the generator.
  std::vector<Vec3> palmNormal;
  std::vector<Vec2> palmSI;  ///< Size, and kind of picture.
  std::vector<bool> palmShow;
  std::vector<int> palmSortedIdx;  ///< Nearest first.
  int showNum = 0;
  bool tooFar = false;
  float updateSortDistanceSqr = 62500;

  /// Plants the island anew. On the open sea this takes some frames, for which the old trees stand.
  void Generate();
  void Sort();
  void GenerateMesh();

  /// Whether the palm that is the `rank`th nearest survives the thinning.
  static bool IsShownAtRank(int rank);

private:
  void Start() override { StartTask(StartYielded()); }
  void Update() override;
  Task StartYielded();

  Task PlantIsland();
  void Plant(const RayHit& ground);
  void AddPalm(Mesh& mesh, int palm) const;
  float SinkOf(int palm) const;

  bool ready = false;
  TaskHandle planting;
  double time = 0;
  Vec3 lastMyPos, lastSortPos;
};
