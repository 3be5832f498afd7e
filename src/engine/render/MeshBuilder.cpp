/*
 * Builds meshes from simple shapes, placed by the current transform and painted in the current
 * colour. Tubes, spheres, lathes, grids and lofts first lay out a sheet of points in rows, which
 * `AddSheet` turns into shared, smoothly shaded vertices or separate flat quads; boxes, caps and
 * single faces skip the sheet. Shapes that need a frame of their own swap in a temporary transform
 * and put the old one back afterwards. The results gather in one mesh until `Build` hands it over
 * and starts an empty one.
 */
#include "engine/render/MeshBuilder.h"

#include <utility>

#include "engine/render/Orientation.h"

namespace {

/// Points in rows, as `MeshBuilder::Grid` orders them, with their normals.
struct Sheet {
  int columns = 0;  ///< Points to a row.
  std::vector<Vec3> points;
  std::vector<Vec3> normals;

  int Rows() const { return int(points.size()) / columns; }
  // Needs at least two rows and two columns, or it divides by zero. With 3 columns and 2 rows,
  // index 4 is the middle of the upper row: (0.5, 1).
  Vec2 Uv(int index) const {
    const int row = index / columns;
    return {float(index % columns) / (columns - 1), float(row) / (Rows() - 1)};
  }

  /// Calls with the four corners of each cell, clockwise from the bottom left.
  template <class Visit>
  void ForEachCell(Visit visit) const {
    for (int row = 0; row + 1 < Rows(); ++row) {
      // Stops one point short of the row's end, so that no cell reaches across to the next row.
      // With 3 columns the first row visits 0, 3, 4, 1 and then 1, 4, 5, 2.
      for (int a = row * columns; a + 1 < (row + 1) * columns; ++a) visit(a, a + columns, a + columns + 1, a + 1);
    }
  }
};

/// Unlike `Normalize`, this copes with the tiny area vectors of small faces.
Vec3 Direction(Vec3 vector) { return glm::dot(vector, vector) > 0 ? glm::normalize(vector) : kZero; }

bool Coincide(Vec3 a, Vec3 b) { return DistanceSquared(a, b) < 1e-10f; }

// The cross product of the diagonals points out of the front and is twice the area long: a unit
// square facing -z gives (0, 0, -2). It still works when two neighbouring corners coincide.
Vec3 QuadArea(Vec3 a, Vec3 b, Vec3 c, Vec3 d) { return glm::cross(c - a, d - b); }

/// Round the y axis, anticlockwise from above, so that it runs to the right as seen from outside.
Vec3 Spoke(int side, int sides) {
  // The remainder makes the last spoke exactly equal to the first, which an angle of a full turn
  // would miss by a rounding error.
  const float angle = 2 * kPi * (side % sides) / sides;
  return {std::sin(angle), 0, -std::cos(angle)};
}

// Sums the area vectors of the cells around each point. Where a row or column closes on itself,
// its two end points share their sums, so that no crease shows. Normalizing comes last, as the
// sums must keep their weight by area until then.
void ShadeRound(Sheet& sheet) {
  const std::vector<Vec3>& p = sheet.points;
  sheet.normals.assign(p.size(), kZero);
  sheet.ForEachCell([&](int a, int b, int c, int d) {
    for (const int corner : {a, b, c, d}) sheet.normals[corner] += QuadArea(p[a], p[b], p[c], p[d]);
  });
  const auto hideSeam = [&](int first, int last) {
    if (Coincide(p[first], p[last])) sheet.normals[first] = sheet.normals[last] += sheet.normals[first];
  };
  for (int row = 0; row < sheet.Rows(); ++row) hideSeam(row * sheet.columns, (row + 1) * sheet.columns - 1);
  for (int column = 0; column < sheet.columns; ++column) hideSeam(column, int(p.size()) - sheet.columns + column);
  for (Vec3& normal : sheet.normals) normal = Direction(normal);
}

void AddSheet(MeshBuilder& builder, const Sheet& sheet) {
  const std::vector<Vec3>& p = sheet.points;
  // Flat shading gives each cell four vertices of its own with one normal, and leaves the sheet's
  // normals unused. Cells without area are dropped.
  if (!builder.smooth) {
    sheet.ForEachCell([&](int a, int b, int c, int d) {
      if (QuadArea(p[a], p[b], p[c], p[d]) != kZero) builder.Quad(p[a], p[b], p[c], p[d], sheet.Uv(a), sheet.Uv(c));
    });
    return;
  }
  const int first = builder.VertexCount();
  for (int i = 0; i < int(p.size()); ++i) builder.Vertex(p[i], sheet.normals[i], sheet.Uv(i));
  // At a pole a whole row of points falls together, and one of the two triangles in each cell
  // there has no area. The test is exact, so such points have to be computed as equal.
  const auto face = [&](int a, int b, int c) {
    if (p[a] != p[b] && p[b] != p[c] && p[a] != p[c]) builder.Face(first + a, first + b, first + c);
  };
  sheet.ForEachCell([&](int a, int b, int c, int d) {
    face(a, b, c);
    face(a, c, d);
  });
}

/// Continues an array that may so far be shorter than the mesh's vertices.
template <class T>
void Extend(std::vector<T>& values, size_t first, const std::vector<T>& more) {
  // Leaves the array short when there is nothing to add. The next `Extend` that has values, or
  // `Build`, fills the gap.
  if (more.empty()) return;
  values.resize(first);
  values.insert(values.end(), more.begin(), more.end());
}

}  // namespace

MeshBuilder& MeshBuilder::Paint(Color paint) {
  color = paint;
  return *this;
}

MeshBuilder& MeshBuilder::Place(Vec3 position, Vec3 angles, Vec3 scale) {
  // Replaces the former placement instead of adding to it.
  transform = Compose(position, Euler(angles), scale);
  return *this;
}

// The normal may have any length. It goes through the normal matrix because under uneven scaling
// the plain transform would tilt it off the surface.
int MeshBuilder::Vertex(Vec3 position, Vec3 normal, Vec2 uv) {
  mesh.vertices.push_back(transform * Vec4(position, 1));
  mesh.normals.push_back(Direction(NormalMatrix(transform) * normal));
  mesh.uv.push_back(uv);
  mesh.colors.push_back(color);
  return VertexCount() - 1;
}

MeshBuilder& MeshBuilder::Face(int a, int b, int c) {
  // A mirroring transform reverses the winding, so two corners are swapped to keep the front in
  // front. The transform must still be the one the vertices were added with.
  if (IsMirroring(transform)) std::swap(b, c);
  std::vector<int>& triangles = mesh.Triangles(submesh);
  triangles.insert(triangles.end(), {a, b, c});
  return *this;
}

MeshBuilder& MeshBuilder::Face(int a, int b, int c, int d) { return Face(a, b, c).Face(a, c, d); }

MeshBuilder& MeshBuilder::Triangle(Vec3 a, Vec3 b, Vec3 c) {
  const Vec3 normal = glm::cross(b - a, c - a);
  const int first = Vertex(a, normal, {0, 0});
  Vertex(b, normal, {0.5f, 1});
  Vertex(c, normal, {1, 0});
  return Face(first, first + 1, first + 2);
}

MeshBuilder& MeshBuilder::Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Vec2 uvMin, Vec2 uvMax) {
  const Vec3 normal = QuadArea(a, b, c, d);
  const int first = Vertex(a, normal, uvMin);
  Vertex(b, normal, {uvMin.x, uvMax.y});
  Vertex(c, normal, uvMax);
  Vertex(d, normal, {uvMax.x, uvMin.y});
  // At a pole or a tip, two corners fall together.
  if (a != b && b != c) Face(first, first + 1, first + 2);
  if (c != d && d != a) Face(first, first + 2, first + 3);
  return *this;
}

MeshBuilder& MeshBuilder::Polygon(const std::vector<Vec3>& outline) {
  Cap(outline, false);
  return *this;
}

// Fans triangles out from the average of the points, so that spot has to see the whole outline.
// `reversed` walks the ring backwards and flips the normal, making the face look the other way.
// Texture coordinates lie evenly on a circle whatever the outline's shape: the first vertex gets
// (0.5, 1), the top of the picture.
void MeshBuilder::Cap(std::span<const Vec3> ring, bool reversed) {
  const int count = int(ring.size());
  if (count < 3) return;
  Vec3 center, normal;
  for (const Vec3& point : ring) center += point / float(count);
  for (int i = 0; i < count; ++i) normal += glm::cross(ring[i] - center, ring[(i + 1) % count] - center);
  const int hub = Vertex(center, reversed ? -normal : normal, Vec2(0.5f));
  for (int i = 0; i < count; ++i) {
    const Vec3 spoke = Spoke(i, count);
    Vertex(ring[reversed ? count - 1 - i : i], reversed ? -normal : normal, 0.5f + 0.5f * Vec2(spoke.x, -spoke.z));
    Face(hub, hub + 1 + i, hub + 1 + (i + 1) % count);
  }
}

MeshBuilder& MeshBuilder::Box(Vec3 center, Vec3 size) {
  // A negative size would turn the sides inside out, hence `abs`.
  const Vec3 half = glm::abs(size) / 2.0f;
  for (const Vec3& out : {-kForward, kRight, kForward, -kRight, kUp, -kUp}) {
    const Vec3 top = out.y == 0 ? kUp : kForward;
    // For a size of (2, 1, 4) the side facing -z has its middle 2 in front of the center, `up` of
    // length 0.5 and `right` of length 1, which makes it 2 wide and 1 high.
    const Vec3 middle = center + out * half, up = top * half, right = glm::cross(out, top) * half;
    Quad(middle - right - up, middle - right + up, middle + right + up, middle + right - up);
  }
  return *this;
}

MeshBuilder& MeshBuilder::Beam(Vec3 from, Vec3 to, Vec2 section) {
  // Works in a frame centered between the ends with z along the beam. It is multiplied onto the
  // current transform, so `Place` still applies.
  const Mat4 pen = std::exchange(transform, transform * Compose((from + to) / 2.0f, LookRotation(to - from)));
  Box(kZero, Vec3(section, Distance(from, to)));
  transform = pen;
  return *this;
}

// Lathes a profile of two points round y, in a frame that turns y along the tube. The caps use
// that frame too, so the old transform comes back only after them. They have vertices of their
// own, which keeps the rim sharp, and an end of radius 0 gets none.
MeshBuilder& MeshBuilder::Tube(Vec3 from, Vec3 to, float fromRadius, float toRadius, int sides, bool capped) {
  const Mat4 pen = std::exchange(transform, transform * Compose(from, FromToRotation(kUp, Direction(to - from))));
  const Vec2 foot(fromRadius, 0), head(toRadius, Distance(from, to));
  Lathe({foot, head}, sides);
  const auto cap = [&](Vec2 end, bool top) {
    if (!capped || end.x <= 0) return;
    std::vector<Vec3> ring;
    for (int side = 0; side < sides; ++side) ring.push_back(Spoke(side, sides) * end.x + kUp * end.y);
    Cap(ring, top);
  };
  cap(foot, false);
  cap(head, true);
  transform = pen;
  return *this;
}

MeshBuilder& MeshBuilder::Tube(const std::vector<Vec3>& path, float fromRadius, float toRadius, int sides) {
  const int last = int(path.size()) - 1;
  if (last < 1) return *this;
  Sheet sheet{sides + 1};
  // Each ring is turned as little as possible from the one before, so the tube does not twist.
  Quat frame = kNoRotation;
  for (int i = 0; i <= last; ++i) {
    // Each ring stands across the line between its neighbours, or across the first or last stretch
    // at the ends. The ends stay open.
    frame = FromToRotation(frame * kUp, Direction(path[std::min(i + 1, last)] - path[std::max(i - 1, 0)])) * frame;
    for (int side = 0; side <= sides; ++side) {
      sheet.normals.push_back(frame * Spoke(side, sides));
      sheet.points.push_back(path[i] + sheet.normals.back() * Lerp(fromRadius, toRadius, float(i) / last));
    }
  }
  AddSheet(*this, sheet);
  return *this;
}

MeshBuilder& MeshBuilder::Sphere(Vec3 center, Vec3 radii, int sides) {
  // 20 sides give 10 bands. At least two are needed, or the profile would run straight from pole
  // to pole and enclose nothing.
  const int bands = std::max(2, sides / 2);
  std::vector<Vec2> profile{{0, -1}};
  for (int i = 1; i < bands; ++i) profile.emplace_back(std::sin(kPi * i / bands), -std::cos(kPi * i / bands));
  // Both poles are written as a plain 0, since the sine of pi in floats is not quite 0 and
  // `AddSheet` compares points exactly.
  profile.emplace_back(0, 1);
  const Mat4 pen = std::exchange(transform, transform * Compose(center, kNoRotation, radii));
  Lathe(profile, sides);
  transform = pen;
  return *this;
}

// A profile point is a radius and a height, listed from bottom to top for a surface that faces
// outwards. Each ring repeats its first point, so that u can be 0 on one side of the seam and 1 on
// the other.
MeshBuilder& MeshBuilder::Lathe(const std::vector<Vec2>& profile, int sides) {
  const int last = int(profile.size()) - 1;
  if (last < 1) return *this;
  Sheet sheet{sides + 1};
  for (int i = 0; i <= last; ++i) {
    const Vec2 point = profile[i];
    const Vec2 slope =
        Normalize(point - profile[std::max(i - 1, 0)]) + Normalize(profile[std::min(i + 1, last)] - point);
    for (int side = 0; side <= sides; ++side) {
      const Vec3 spoke = Spoke(side, sides);
      sheet.points.push_back(spoke * point.x + kUp * point.y);
      // The slope turned by a quarter: a wall going straight up points along the spoke, and one
      // narrowing by 1 for each 1 of height leans equally outwards and up.
      sheet.normals.push_back(spoke * slope.y - kUp * slope.x);
    }
  }
  AddSheet(*this, sheet);
  return *this;
}

// Counts cells, not points: 2 columns call `point` with u = 0, 0.5 and 1.
MeshBuilder& MeshBuilder::Grid(int columns, int rows, const std::function<Vec3(float u, float v)>& point) {
  std::vector<std::vector<Vec3>> points(rows + 1);
  for (int row = 0; row <= rows; ++row) {
    for (int column = 0; column <= columns; ++column) {
      points[row].push_back(point(float(column) / columns, float(row) / rows));
    }
  }
  return Loft(points);
}

MeshBuilder& MeshBuilder::Loft(const std::vector<std::vector<Vec3>>& rows) {
  if (rows.size() < 2 || rows[0].size() < 2) return *this;
  // The first row sets the width of the sheet, so the rows must all be equally long, or points
  // would slip into neighbouring rows.
  Sheet sheet{int(rows[0].size())};
  for (const std::vector<Vec3>& row : rows) sheet.points.insert(sheet.points.end(), row.begin(), row.end());
  ShadeRound(sheet);
  AddSheet(*this, sheet);
  return *this;
}

// Arrays the other mesh lacks are filled in: normals with `kUp`, uv with zero, colours with the
// current one, which otherwise tints the mesh's own. Its sub-meshes are added from the current
// sub-mesh onwards, with indices shifted by the vertices already here.
MeshBuilder& MeshBuilder::Append(const Mesh& other, const Mat4& placement) {
  const Mat4 matrix = transform * placement;
  const glm::mat3 normalMatrix = NormalMatrix(matrix);
  const int first = VertexCount();
  for (size_t i = 0; i < other.vertices.size(); ++i) {
    mesh.vertices.push_back(matrix * Vec4(other.vertices[i], 1));
    mesh.normals.push_back(i < other.normals.size() ? Direction(normalMatrix * other.normals[i]) : kUp);
    mesh.uv.push_back(i < other.uv.size() ? other.uv[i] : Vec2());
    mesh.colors.push_back(i < other.colors.size() ? color * other.colors[i] : color);
  }
  Extend(mesh.uv2, first, other.uv2);
  Extend(mesh.tangents, first, other.tangents);
  for (int part = 0; part < int(other.submeshes.size()); ++part) {
    AppendTriangles(mesh.Triangles(submesh + part), other.submeshes[part], first, IsMirroring(matrix));
  }
  return *this;
}

std::shared_ptr<Mesh> MeshBuilder::Build() {
  // Takes the mesh out and leaves an empty one, so the builder can go on; transform, colour and
  // sub-mesh carry over to the next.
  auto built = std::make_shared<Mesh>(std::exchange(mesh, Mesh()));
  if (!built->uv2.empty()) built->uv2.resize(built->vertices.size());
  if (!built->tangents.empty()) built->tangents.resize(built->vertices.size());
  built->Apply();
  return built;
}

// Returns the finer mesh so that calls can nest: Link(a, 20, Link(b, 60, c)) draws a up to 20, b
// from there and c from 60. `finer` must not be empty.
std::shared_ptr<Mesh> MeshBuilder::Link(std::shared_ptr<Mesh> finer, float metres, std::shared_ptr<Mesh> coarse) {
  finer->coarse = std::move(coarse);
  finer->coarseDistance = metres;
  return finer;
}
