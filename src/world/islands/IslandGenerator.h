#pragma once

#include "engine/Engine.h"

/// The island of a town, a base or a spot at sea. It mixes the four channels of a height map by weights that follow
/// from the seed, and lays a jittered grid over the result, for its object's renderer and collider. Height 0 is the
/// sea bed, so the object lies somewhat under water.
class IslandGenerator : public Component {
public:
  int segmentX = 10, segmentZ = 10;
  float sizeX = 10, sizeZ = 10;
  float scale = 1;  ///< The height of a full texel.
  float scaleR = 1, scaleG = 0, scaleB = 0, scaleA = 0;
  float displacement = 0.2f;  ///< The greatest jitter, in cells.
  bool square = false;        ///< Squares the heights before they are weighted.
  bool myBase = false;
  bool town = false;
  float smooth = 0;
  bool perlin = false;  ///< Noise in place of the height map.
  bool waves = false;   ///< A pattern of dunes in place of the height map.
  float perlinScale = 10;
  std::shared_ptr<Texture> tmpTex;  ///< Receives the mixed heights.
  std::shared_ptr<Texture> hmap;
  int seed = 0;
  bool changeSeed = false;
  bool flipX = false;

  std::vector<Vec3> vertices;  ///< Row by row along x.
  std::vector<Vec2> uv;
  std::vector<int> triangles;
  int vertX = 0, vertZ = 0;
  std::shared_ptr<Mesh> mesh;

  void SetSeed(int s) { seed = s; }
  void SetHMap(std::shared_ptr<Texture> t) { hmap = std::move(t); }
  void SetGBAS(Vec4 v);

  /// Seeds the game's random generator, chooses the island's measures and builds it.
  void InitRandom();
  /// Builds it from the fields as they stand.
  void Init();

  void PrepareTexture();
  void UpdateMesh();
  void UpdateMeshCollider();
  static void CreateTangent(Mesh& m);

private:
  void ChooseTownShape();
  void ChooseBaseShape();
  void ChooseRandomShape(float quality);

  float MixedHeight(float u, float v) const;
  float HeightInGrid(float a, float b) const;
  void LayGrid();
  void SmoothGrid();
  void Triangulate();
};

/// Gives a modelled island another size, heading and depth each time it appears.
class RandomIsland : public Component {
  void Start() override;
};
