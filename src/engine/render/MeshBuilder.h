#pragma once

#include "engine/render/Mesh.h"

#include <span>

/// Puts a mesh together from simple shapes. The pen (`color`, `submesh`, `transform`, `smooth`)
/// applies to whatever is added next; a mirroring transform keeps faces pointing outward.
///
///     MeshBuilder b;
///     b.Paint(oak).Box({0, 1, 0}, {2, 2, 4}).Tube(foot, head, 0.3f, 0.1f);
///     renderer->mesh = b.Build();
class MeshBuilder {
public:
  Color color{1};
  int submesh = 0;
  Mat4 transform{1};
  /// Whether curved shapes are shaded round or in facets.
  bool smooth = true;

  MeshBuilder& Paint(Color paint);
  /// Sets `transform`; the angles are Euler angles in degrees.
  MeshBuilder& Place(Vec3 position, Vec3 angles = Vec3(0), Vec3 scale = Vec3(1));

  // Flat faces. Corners go clockwise as seen from the front.

  MeshBuilder& Triangle(Vec3 a, Vec3 b, Vec3 c);
  /// The corners show the picture's bottom left, top left, top right and bottom right.
  MeshBuilder& Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Vec2 uvMin = Vec2(0), Vec2 uvMax = Vec2(1));
  /// The outline must be convex, or at least in full view of its centre.
  MeshBuilder& Polygon(const std::vector<Vec3>& outline);

  // Solids

  MeshBuilder& Box(Vec3 center, Vec3 size);
  /// A box from one point to another; `section` is its width and height.
  MeshBuilder& Beam(Vec3 from, Vec3 to, Vec2 section);
  /// A cylinder or cone.
  MeshBuilder& Tube(Vec3 from, Vec3 to, float fromRadius, float toRadius, int sides = 8, bool capped = true);
  /// An open tube along a path: ropes, rails, palm trunks.
  MeshBuilder& Tube(const std::vector<Vec3>& path, float fromRadius, float toRadius, int sides = 6);
  MeshBuilder& Sphere(Vec3 center, Vec3 radii, int sides = 12);
  /// Turns a profile of (radius, y) points, bottom to top, about the y axis.
  /// A point given twice makes a sharp edge.
  MeshBuilder& Lathe(const std::vector<Vec2>& profile, int sides = 12);

  // Free surfaces

  /// A sheet of `columns` x `rows` cells; `point` maps (u, v) in 0..1 to a position.
  /// From the front, u runs to the right and v upward.
  MeshBuilder& Grid(int columns, int rows, const std::function<Vec3(float u, float v)>& point);
  /// Skins rows of equally many points, which run as in `Grid`.
  MeshBuilder& Loft(const std::vector<std::vector<Vec3>>& rows);
  /// Adds a mesh, tinted by `color`. Its sub-meshes go to `submesh` and those after it.
  MeshBuilder& Append(const Mesh& other, const Mat4& placement = Mat4(1));

  // Single vertices

  int Vertex(Vec3 position, Vec3 normal, Vec2 uv = Vec2(0));
  MeshBuilder& Face(int a, int b, int c);
  MeshBuilder& Face(int a, int b, int c, int d);
  int VertexCount() const { return int(mesh.vertices.size()); }
  /// The mesh so far, for touching up: weathering colours, bending, new texture coordinates.
  Mesh& Draft() { return mesh; }

  /// Hands the mesh over and starts an empty one.
  std::shared_ptr<Mesh> Build();

  /// Has the coarse mesh drawn farther away than so many metres. Returns the finer one.
  static std::shared_ptr<Mesh> Link(std::shared_ptr<Mesh> finer, float metres, std::shared_ptr<Mesh> coarse);

private:
  void Cap(std::span<const Vec3> ring, bool reversed);

  Mesh mesh;
};
