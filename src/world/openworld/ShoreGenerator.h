#pragma once

#include "engine/Engine.h"

/// The land around the fleet in the open world: a square cut from the world's height map and made into a mesh and a
/// collider. Open sea gets no triangles.
class ShoreGenerator : public Component {
public:
  /// Green above 0.5 is land.
  std::shared_ptr<Texture> hmap;
  /// Spans the mesh once. Red raises the hills, and blue roughens everything.
  std::shared_ptr<Texture> hmapNoise;
  int segments = 10;  ///< Cells along a side.
  /// Factors for the height as a whole, for the hills and for the roughness.
  float scale = 1, scaleR = 1, scaleB = 1;
  float displacement = 0.2f;  ///< How far inner vertices stray, in cells.
  float smooth = 0;
  bool createTangent = false;
  Ref<Object> palmGenerator;

  // The square to cut.
  float size = 10;       ///< Metres.
  Vec2 center;           ///< On the height map.
  float scaleXZ = 0.1f;  ///< Its side on the height map.
  Vec2 rOffset;          ///< Of the noise.

  /// Returns the number of triangle indices: 0 when no land is in view.
  int GenerateGround();
  void GeneratePalms() const;

private:
  float HeightAt(Vec2 share) const;
  void PlaceVertices(Mesh& mesh) const;
  void Smooth(Mesh& mesh) const;
  void JoinVertices(Mesh& mesh) const;
};
