#pragma once

#include <vector>

#include "engine/render/Mesh.h"

/// Triangles of a large mesh that lie together and face much the same way, so that all of them can be left out at once
/// when none is seen. Half of a town always looks the other way, and more of it is off the screen.
class MeshSide {
public:
  /// A run of the sorted indices.
  int first = 0, count = 0;
  Bounds bounds;

  /// Sorts a mesh's triangles into its sides.
  static std::vector<MeshSide> Sort(std::vector<int>& indices, const Mesh& mesh);

  /// False only if the eye is behind every triangle.
  bool Faces(Vec3 eye) const;

private:
  void Enclose(const std::vector<int>& indices, const Mesh& mesh);

  /// An eye within the cone that opens from `apex` towards `behind` sees nothing. The cosine is that of half its angle.
  Vec3 apex = kZero, behind = kZero;
  float cosine = 2;
};
