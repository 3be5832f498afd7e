#pragma once

#include "engine/core/Math.h"
#include "engine/render/GpuCopy.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class GpuMesh;

/// Triangles, open to reading and writing. Front faces wind clockwise.
/// Every vertex array but `vertices` may stay empty. Call `Apply` after changing any of them.
class Mesh {
public:
  std::string name;
  std::vector<Vec3> vertices;
  std::vector<Vec3> normals;
  std::vector<Vec2> uv;  ///< v = 1 is the top of a picture
  std::vector<Vec2> uv2;
  std::vector<Color> colors;
  std::vector<Vec4> tangents;
  /// One list of triangle indices for each of the renderer's materials.
  std::vector<std::vector<int>> submeshes;
  /// Set by `Apply`; widen it afterwards if a shader moves the vertices far.
  Bounds bounds;

  /// Level of detail: farther away than `coarseDistance` this is drawn instead. It may have a
  /// coarser mesh of its own, or no triangles at all.
  std::shared_ptr<Mesh> coarse;
  float coarseDistance = 0;

  /// The shared mesh of a generator: its name, then any arguments ("barrel", "house 3 2").
  /// Empty if there is no such generator. Built in: "quad" (1 x 1, facing -z), "plane" (1 x 1,
  /// facing up), "disc" (like the quad), "cube", "sphere", "cylinder" and "cone" (all 1 across).
  static std::shared_ptr<Mesh> Load(std::string_view recipe);

  /// The indices of a sub-mesh, which is added if it is missing.
  std::vector<int>& Triangles(int submesh = 0);
  int TriangleCount() const;
  /// This mesh or the coarser one that stands in for it.
  const Mesh& AtDistance(float distance) const;

  void Clear();
  /// Smooth across shared vertices, weighted by area.
  void RecalculateNormals();
  /// Recomputes `bounds` and has the changes drawn.
  void Apply();

private:
  friend class GpuMesh;
  mutable GpuCopy<GpuMesh> gpu;
};

/// Gives a mesh a name for `Mesh::Load` and `mesh="..."`. Define one at file scope:
///
///     const MeshGenerator barrel("barrel", [] { return MeshBuilder().Lathe(staves, 12).Build(); });
///
/// The function runs once for each different recipe. It may take the text after the name, and
/// return nothing if it cannot make sense of it.
struct MeshGenerator {
  using Function = std::function<std::shared_ptr<Mesh>(std::string_view arguments)>;

  MeshGenerator(std::string_view name, Function make);
  MeshGenerator(std::string_view name, std::function<std::shared_ptr<Mesh>()> make);
};
