/*
 * Turns simple shapes into vertices and faces at several levels of detail and links the results
 * into one mesh. The flat and curved surfaces work out their own normals and take just a rough
 * outward direction, whose sign settles both the normals and the winding. They lay down their
 * vertices as two equal rows and hand these to Stitch, so no other vertex may come in between.
 * Shapes that move the shared transform put it back when they are done.
 */
#include "models/ships/Joinery.h"

std::shared_ptr<Mesh> Joinery::Make(const std::function<void(Joinery&)>& build) {
  Joinery near(Detail::fine), far(Detail::coarse);
  build(near);
  build(far);
  return Link(near.Build(), kCoarseBeyondMetres, far.Build());
}

// Runs `build` three times, for the close-up, fine and coarse meshes, so it must give the same
// part on each call and keep no state between them.
std::shared_ptr<Mesh> Joinery::MakeForDeck(const std::function<void(Joinery&)>& build) {
  Joinery close(Detail::closeUp);
  build(close);
  return Link(close.Build(), kCloseUpMetres, Make(build));
}

void Joinery::FlatFace(const std::array<Vec3, 4>& corners, Vec3 outward, Vec2 uvSize) {
  // The cross product of the diagonals gives one normal for the face even when its corners are not
  // quite in a plane.
  const Vec3 normal = Normalize(Cross(corners[2] - corners[0], corners[3] - corners[1]));
  const float facing = Sign(Dot(normal, outward));
  const int first = Vertex(corners[0], normal * facing, {0, 0});
  Vertex(corners[1], normal * facing, {uvSize.x, 0});
  // Corner 3 goes before corner 2, so that the four vertices form two rows running the same way,
  // as Stitch needs.
  Vertex(corners[3], normal * facing, {0, uvSize.y});
  Vertex(corners[2], normal * facing, uvSize);
  Stitch(first, 2, facing < 0);
}

void Joinery::Panel(const std::array<Vec3, 4>& corners, Vec3 outward) {
  FlatFace(corners, outward, {Distance(corners[0], corners[1]), Distance(corners[0], corners[3])});
}

void Joinery::Panel(Vec3 center, Vec3 halfAlong, Vec3 halfAcross, Vec3 outward) {
  Panel({center - halfAlong - halfAcross, center + halfAlong - halfAcross, center + halfAlong + halfAcross,
         center - halfAlong + halfAcross},
        outward);
}

void Joinery::Window(const std::array<Vec3, 4>& corners, Vec3 outward, Vec2 panes) {
  Paint(Finishes::kGlass);
  FlatFace(corners, outward, panes);
}

void Joinery::Strip(const Path& first, const Path& second, Vec3 outward) {
  const size_t last = first.size() - 1;
  Path normals;
  float agreement = 0;
  for (size_t i = 0; i <= last; ++i) {
    const size_t before = i > 0 ? i - 1 : 0, after = std::min(i + 1, last);
    const Vec3 along = first[after] + second[after] - first[before] - second[before];
    const Vec3 across = second[before] + second[after] - first[before] - first[after];
    normals.push_back(Normalize(Cross(along, across)));
    // Summed over the whole strip, so that one sign serves each of its normals and a twisted end
    // cannot flip just a part of it.
    agreement += Dot(normals.back(), outward);
  }
  const int start = VertexCount();
  for (const Path* row : {&first, &second}) {
    float run = 0;
    for (size_t i = 0; i <= last; ++i) {
      // Both rows measure their run along `first`, which keeps the pattern square across the strip
      // where `second` is longer or shorter.
      if (i > 0) run += Distance(first[i - 1], first[i]);
      Vertex((*row)[i], normals[i] * Sign(agreement), {run, Distance(first[i], (*row)[i])});
    }
  }
  Stitch(start, int(first.size()), agreement < 0);
}

void Joinery::Stitch(int firstVertex, int rowLength, bool reversed) {
  // With `firstVertex` 0 and rows of 3, the faces are 0, 1, 4, 3 and 1, 2, 5, 4.
  for (int a = firstVertex; a + 1 < firstVertex + rowLength; ++a) {
    const int b = a + rowLength;
    if (reversed)
      Face(a, b, b + 1, a + 1);
    else
      Face(a, a + 1, b + 1, b);
  }
}

void Joinery::Chest(Vec3 floorCenter, Vec3 size) {
  const Vec3 x = kRight * size.x / 2.0f, y = kUp * size.y / 2.0f, z = kForward * size.z / 2.0f;
  const Vec3 center = floorCenter + y;
  for (const float side : {-1.0f, 1.0f}) {
    Panel(center + x * side, z, y, x * side);
    Panel(center + z * side, x, y, z * side);
  }
  Panel(center + y, z, x, y);
}

void Joinery::Barrel(Vec3 foot, float height) {
  const Mat4 frame = transform;
  // The profile is drawn for a barrel one metre high, so its radii scale too: at a height of 0.9
  // the belly's radius is 0.34.
  transform = frame * Compose(foot, kNoRotation, Vec3(height));
  Paint(Finishes::kOak).Lathe({{0.3f, 0}, {0.38f, 0.33f}, {0.38f, 0.67f}, {0.3f, 1}, {0.3f, 1}, {0, 1}}, 7);
  Paint(Finishes::kIron).Lathe({{0.38f, 0.72f}, {0.36f, 0.8f}}, 7);
  transform = frame;
}

void Joinery::BothSides(const std::function<void()>& build) {
  const Mat4 frame = transform;
  build();
  transform = frame * Compose(kZero, kNoRotation, {-1, 1, 1});
  build();
  transform = frame;
}

Path Trace(int steps, const std::function<Vec3(float)>& point) {
  Path path;
  for (int i = 0; i <= steps; ++i) path.push_back(point(float(i) / float(steps)));
  return path;
}

Path Shifted(Path path, Vec3 offset) {
  for (Vec3& point : path) point += offset;
  return path;
}

// Halfway along, the point is a quarter `from`, half `control` and a quarter `to`, so the curve
// does not reach `control` itself.
Vec3 Bend(Vec3 from, Vec3 control, Vec3 to, float t) { return Lerp(Lerp(from, control, t), Lerp(control, to, t), t); }
