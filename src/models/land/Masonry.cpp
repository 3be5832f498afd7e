/*
 * Turns walls, roofs and openings into coloured vertices, and draws the texture that gives them
 * their grain. A paint carries its surface in alpha, so shading changes only the other three
 * channels, and Window and Door swap the alpha to make slats or boards of a plain paint. Parts are
 * added through the builder's current transform, mostly by way of Face, or Front where the light
 * is graded. Complete must come last: it derives the texture coordinates from the finished
 * positions and normals, then builds the mesh. It and Courses share kPatternMetres, which keeps
 * blocks and joints true to size.
 */
#include "models/land/Masonry.h"

#include "engine/render/Texture.h"
#include "models/land/ThinParts.h"

namespace Masonry {
namespace {

constexpr float kEaves = 0.45f;
constexpr float kPatternMetres = 8;  // Of wall that the pattern texture covers.
/// How far a flat ornament stands off its ground, so that the two never flicker.
constexpr float kRelief = 0.07f;
// The same encoding as in Finish: 6 / 8 = 0.75.
constexpr float kSlats = float(Surface::slats) / 8;

template <size_t N>
uint32_t Pick(const uint32_t (&choices)[N], int index) {
  // The cast makes a negative index a huge one, so the remainder stays within the array.
  return choices[size_t(index) % N];
}

void RoofSlope(MeshBuilder& b, std::vector<Vec3> corners, Color tiles) {
  // The two corners are copied out here, before `corners` is moved into Face.
  const auto [lowest, highest] = std::ranges::minmax(corners, {}, [](Vec3 corner) { return corner.y; });
  const int first = b.VertexCount();
  Face(b.Paint(tiles), std::move(corners), kUp);
  // The sun bleaches a roof most along its ridge.
  const float middle = TransformPoint(b.transform, (lowest + highest) / 2.0f).y;
  for (int i = first; i < b.VertexCount(); ++i)
    b.Draft().colors[i] = Shade(tiles, b.Draft().vertices[i].y > middle ? 1.08f : 0.88f);
}

// The patterns, in 0..1 across the texture. Half brightness leaves a colour as it is.

float Speckle(int x, int y) { return RandomStream(x * 131 + y * 7919).Value(); }

float Tiles(Vec2 at) {
  // Whole numbers of tiles across and up let the texture repeat without a seam. Over 8 metres they
  // come to 0.4 by 0.67.
  const Vec2 cell = at * Vec2(20, 12);
  const float roll = std::sin(kPi * Repeat(cell.x, 1)), down = Repeat(cell.y, 1);
  const float lap = SmoothStep(0, 0.14f, down) * (1 - 0.25f * down);
  return 0.2f + 0.2f * roll + 0.14f * lap + 0.16f * Speckle(int(cell.x), int(cell.y));
}

/// Blocks or boards in staggered rows. Their edges are worn: lit above, and dark below.
float Courses(Vec2 at, Vec2 count, float variety, float wear) {
  constexpr float kJoint = 0.016f, kEdge = 0.07f;  // Metres.
  const int row = int(at.y * count.y);
  // Every other row shifts by half a block, and `along` wraps round, so a block cut by the
  // texture's edge keeps one shade: in row 1 of the stones, block 0 runs from 0.9 across the edge
  // to 0.1. The number of rows must be even, or the first and last would meet unstaggered.
  const float along = Repeat(at.x * count.x + 0.5f * float(row), count.x), up = Repeat(at.y * count.y, 1);
  const Vec2 size = kPatternMetres / count;
  // Distances to the block's edges are in metres, and `wear` shifts them a little so that the
  // joints wander.
  const float toSide = std::min(Repeat(along, 1), 1 - Repeat(along, 1)) * size.x + 0.03f * wear;
  const float toFoot = up * size.y + 0.03f * wear, toHead = (1 - up) * size.y + 0.03f * wear;
  const float joint = SmoothStep(kJoint, 2 * kJoint, std::min({toSide, toFoot, toHead}));
  const float worn = SmoothStep(kEdge, 0, toHead) - SmoothStep(kEdge, 0, toFoot);
  return Lerp(0.3f, 0.53f + 0.05f * worn + variety * (Speckle(int(along), row) - 0.5f), joint);
}

std::shared_ptr<Texture> DrawPatterns() {
  constexpr int kSize = 512;
  const std::shared_ptr<Texture> noise = Texture::Load("noise");
  // Centred on zero, so that blots lighten as well as darken. If the noise does not load, the
  // patterns are still drawn from kClear.
  const auto blots = [&](int x, int y) { return noise ? noise->GetPixel(x, y) - 0.5f : kClear; };
  auto patterns = std::make_shared<Texture>(kSize, kSize);
  for (int y = 0; y < kSize; ++y) {
    for (int x = 0; x < kSize; ++x) {
      const Vec2 at = Vec2(x, y) / float(kSize);
      const Color broad = blots(x / 2, y / 2), fine = blots(2 * x, 2 * y);
      // Rain runs down a wall, and grain along a board.
      const float streaks = blots(2 * x, y / 8).g;
      const float stain = 0.12f * broad.r + 0.07f * broad.g, grit = 0.12f * fine.g;
      // Red holds stained plaster, green roof tiles, blue stones of 1.6 by 0.8 metres, and alpha
      // boards. The boards swap x and y, so they stand upright, 4 metres long and 0.5 wide, along
      // the streaks.
      patterns->SetPixel(x, y,
                         {0.49f + stain + 0.04f * streaks + 0.5f * grit, Tiles(at) + stain + grit,
                          Courses(at, {5, 10}, 0.12f, fine.r) + stain + 1.3f * grit,
                          Courses({at.y, at.x}, {2, 16}, 0.16f, 0) + stain + 0.22f * streaks});
    }
  }
  return patterns;
}

const TextureGenerator patterns("land/patterns", DrawPatterns);

}  // namespace

Color Wash(int index) {
  constexpr uint32_t kWashes[] = {0xFFF8E8, 0xFFFDF5, 0xF7D794, 0xFBF0D8, 0xFFFAEE,
                                  0xF2BFA4, 0xFFF6E2, 0xC5DDDC, 0xFFFDF5, 0xFAE6B8};
  return Finish(Pick(kWashes, index), Surface::plaster);
}

Color Joinery(int index) {
  constexpr uint32_t kPaints[] = {0x2F6F8F, 0x3D7350, 0x7B4A2A, 0x3C9294, 0x96382C};
  return Finish(Pick(kPaints, index));
}

Color RoofTiles(int index) {
  constexpr uint32_t kClays[] = {0xD2683C, 0xBC5634, 0xDE8350, 0xA9553C, 0xCE7446};
  return Finish(Pick(kClays, index), Surface::tiles);
}

// Faces and walls.

void Face(MeshBuilder& b, std::vector<Vec3> corners, Vec3 outward) {
  // The first three corners set the normal, so they must not lie on one line. `outward` need only
  // lean the right way; its length does not matter.
  Vec3 normal = Normalize(Cross(corners[1] - corners[0], corners[2] - corners[0]));
  if (Dot(normal, outward) < 0) {
    std::ranges::reverse(corners);
    normal = -normal;
  }
  const int first = b.VertexCount();
  for (const Vec3& corner : corners) b.Vertex(corner, normal);
  // A fan from the first corner, which is why the outline must be convex. An arch has 8 corners
  // and so 6 triangles.
  for (int i = first + 2; i < b.VertexCount(); ++i) b.Face(first, i - 1, i);
}

void Panel(MeshBuilder& b, Vec3 foot, Vec2 size, Color paint) {
  const Vec3 half = kRight * (size.x / 2), rise = kUp * size.y;
  Face(b.Paint(paint), {foot - half, foot + half, foot + half + rise, foot - half + rise}, kForward);
}

void Arch(MeshBuilder& b, Vec3 foot, Vec2 size, Color paint) {
  // The straight sides end at `size.y - radius`, so the height must exceed half the width. A door
  // of 3.4 by 5.8 springs at 4.1. No corner falls at 90 degrees, so its flat top comes to about
  // 5.72.
  const float radius = size.x / 2;
  std::vector<Vec3> outline{foot - kRight * radius, foot + kRight * radius};
  for (const float degrees : {0.0f, 36.0f, 72.0f, 108.0f, 144.0f, 180.0f}) {
    const Vec3 spoke(std::cos(degrees * kDegToRad), std::sin(degrees * kDegToRad), 0);
    outline.push_back(foot + kUp * (size.y - radius) + spoke * radius);
  }
  Face(b.Paint(paint), outline, kForward);
}

void Floor(MeshBuilder& b, Vec3 centre, Vec2 size, Color paint) {
  const Vec3 x = kRight * (size.x / 2), z = kForward * (size.y / 2);
  Face(b.Paint(paint), {centre - x - z, centre - x + z, centre + x + z, centre + x - z}, kUp);
}

void Front(MeshBuilder& b, Vec3 foot, Vec3 size, Color paint, float footLight, float headLight, Vec3 outward) {
  const Vec3 half = WithY(size, 0) / 2.0f, rise = kUp * size.y;
  // `outward` must be a level axis, since it is multiplied by `half` component by component. For
  // kRight and a plan of 7 by 10, the middle lies 3.5 along x and the corners 5 to either side
  // along z.
  const Vec3 middle = foot + outward * half, left = Cross(kUp, outward) * half;
  const auto corner = [&](Vec3 at, float light) { return b.Paint(Shade(paint, light)).Vertex(at, outward); };
  const int first = corner(middle + left, footLight);
  corner(middle + left + rise, headLight);
  corner(middle - left + rise, headLight);
  corner(middle - left, footLight);
  b.Face(first, first + 1, first + 2, first + 3);
}

void Walls(MeshBuilder& b, Vec3 foot, Vec3 size, Color paint, float footLight, float headLight) {
  for (const Vec3& outward : {kForward, kRight, -kForward, -kRight})
    Front(b, foot, size, paint, footLight, headLight, outward);
}

void Block(MeshBuilder& b, Vec3 foot, Vec3 size, Color paint) {
  Walls(b, foot, size, paint);
  Floor(b, foot + kUp * size.y, {size.x, size.z}, paint);
}

// Roofs.

void HipRoof(MeshBuilder& b, Vec3 foot, Vec3 size, Color tiles) {
  // One `hip` for both directions gives all four slopes the same pitch. A plan of 7 by 10 has x =
  // 3.95, z = 5.45 and hip = 3.87, so the ridge runs 1.58 either way along z. The 0.98 keeps a
  // sliver of ridge even on a square plan.
  const float x = size.x / 2 + kEaves, z = size.z / 2 + kEaves, hip = std::min(x, z) * 0.98f;
  const auto eave = [&](Vec2 side) { return foot + Vec3(side.x * x, 0, side.y * z); };
  const auto ridge = [&](Vec2 side) { return foot + Vec3(side.x * (x - hip), size.y, side.y * (z - hip)); };
  constexpr Vec2 kCorners[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}, {-1, -1}};
  for (int i = 0; i < 4; ++i)
    RoofSlope(b, {eave(kCorners[i]), eave(kCorners[i + 1]), ridge(kCorners[i + 1]), ridge(kCorners[i])}, tiles);
  // A band under the eaves, 0.225 out from the wall. Its light is graded the other way, darkest at
  // the head, where the roof overhangs.
  Walls(b, foot - kUp * 0.45f, WithY(size + kEaves, 0.45f), kDressedStone, 0.72f, 0.45f);
}

void GableRoof(MeshBuilder& b, Vec3 foot, Vec3 size, Color tiles, Color gable) {
  const Vec3 apex = foot + kUp * size.y, half = kRight * (size.x / 2), end = kForward * (size.z / 2);
  // The tiles lie 0.12 above the gable's apex, so the two do not share an edge.
  const Vec3 ridge = apex + kUp * 0.12f, verge = end + kForward * (kEaves / 2);
  for (const float side : {-1.0f, 1.0f}) {
    // Carries the slope on past the wall by kEaves. For a width of 11 the factor is 1.08, which
    // puts the eave 5.95 from the ridge and 0.22 below the head of the wall.
    const Vec3 eave = ridge + (foot + half * side - apex) * (1 + 2 * kEaves / size.x);
    RoofSlope(b, {eave - verge, eave + verge, ridge + verge, ridge - verge}, tiles);
    Face(b.Paint(kTimber), {eave - verge, eave + verge, ridge + verge, ridge - verge}, -kUp);
    // `side` does double duty: left and right for the slopes, rear and front for the gables.
    Face(b.Paint(gable), {foot - half + end * side, foot + half + end * side, apex + end * side}, end * side);
  }
}

void Awning(MeshBuilder& b, Vec3 head, Vec3 size, Color paint) {
  const Vec3 half = kRight * (size.x / 2), lip = head + Vec3(0, -size.y, size.z);
  Face(b.Paint(paint), {head - half, head + half, lip + half, lip - half}, kUp);
  Face(b.Paint(Shade(paint, 0.7f)), {head - half, head + half, lip + half, lip - half}, -kUp);
}

// Openings.

void Window(MeshBuilder& b, Vec3 sill, Color shutters, float height) {
  const Vec3 face = sill + kForward * (2 * kRelief);
  Panel(b, face, {0.9f, height}, kGlass);
  // The shutters run from 0.45 to 0.91 and the glass ends at 0.45, so they share a plane without
  // overlapping.
  for (const float side : {-0.68f, 0.68f}) Panel(b, face + kRight * side, {0.46f, height}, WithAlpha(shutters, kSlats));
  Panel(b, face - kUp * 0.16f, {1.3f, 0.16f}, Shade(kDressedStone, 0.75f));
}

void Door(MeshBuilder& b, Vec3 threshold, Color paint, bool arched) {
  // Arch and Panel take the same arguments, so one pointer serves for both the surround and the
  // leaf, which stands one relief further out.
  const auto opening = arched ? Arch : Panel;
  opening(b, threshold + kForward * (2 * kRelief), {2.1f, 2.7f}, Shade(kDressedStone, 0.85f));
  opening(b, threshold + kForward * (3 * kRelief), {1.5f, 2.4f}, WithAlpha(paint, kDeal.a));
}

std::shared_ptr<Mesh> Complete(MeshBuilder& b) {
  Mesh& mesh = b.Draft();
  mesh.uv.resize(mesh.vertices.size());
  if (!mesh.uv2.empty()) mesh.uv2.resize(mesh.vertices.size());
  for (const int corner : mesh.Triangles()) {
    const Vec3 normal = mesh.normals[corner];
    // A face that looks straight up or down has no level direction of its own, as the cross
    // product vanishes, so x is used. On a wall that faces +z, the point x = 4, y = 2 gets (-0.5,
    // 0.25).
    const Vec3 level = std::abs(normal.y) > 0.99f ? kRight : Normalize(Cross(normal, kUp));
    mesh.uv[corner] =
        Vec2(Dot(mesh.vertices[corner], level), Dot(mesh.vertices[corner], Cross(level, normal))) / kPatternMetres;
  }
  const std::shared_ptr<Mesh> built = b.Build();
  AddCoarse(built);
  return built;
}

Designs::Designs(std::string_view name, void (*build)(MeshBuilder& b, int design)) {
  const MeshGenerator generator(name, [build](std::string_view arguments) -> std::shared_ptr<Mesh> {
    const std::optional<int> design = Str::ParseInt(arguments);
    // Text that is no number, or a negative one, yields no mesh. There is no upper limit, so
    // `build` must cope with any design from 0 up.
    if (!design || *design < 0) return nullptr;
    MeshBuilder b;
    build(b, *design);
    return Complete(b);
  });
}

}  // namespace Masonry
