// What grows and lies about on the land. Each is a few faces, cut out by the picture "land/flora" and painted by their
// vertices, whose alpha is how far the wind bends them.
#include <utility>

#include "models/land/Masonry.h"

namespace Masonry {
namespace {

constexpr float kGoldenAngle = 137.5f;  // Degrees; spreads leaves evenly.

/// A part of the picture, in its pixels from the top left.
struct Cutting {
  float left, top, right, bottom;

  Vec2 At(float across, float up) const {
    return Vec2(Lerp(left, right, across), 1024 - bottom + (bottom - top) * up) / 1024.0f;
  }
};

// The first two repeat upward.
constexpr Cutting kBark{3, 0, 49, 1024}, kRock{64, 0, 248, 1024};
constexpr Cutting kFrond{266, 8, 1012, 184}, kSprays[] = {{296, 216, 576, 484}, {610, 220, 878, 486}};
constexpr Cutting kRib{938, 204, 1014, 516}, kGrass[] = {{260, 566, 508, 774}, {520, 566, 762, 774}};
constexpr Cutting kFern{800, 600, 992, 778};
constexpr Cutting kHerbs[] = {{272, 838, 508, 1016}, {526, 820, 778, 1016}, {794, 820, 1014, 1016}};
constexpr Cutting kCase{264, 490, 334, 560}, kStaves{345, 490, 443, 560}, kBalusters{264, 780, 664, 814};
constexpr Cutting kWares[] = {{455, 490, 563, 560}, {575, 490, 683, 560}, {704, 490, 886, 560}};

/// For what is painted in its own colours.
constexpr Color kAsPainted{0.68f, 0.68f, 0.68f, 0};

/// Fronds that hang lower than this have died.
constexpr float kWitheredLift = -0.5f;

enum class Climes { all, south, north };

/// Whatever is added while this lives is a plant or a rock.
class PlantPen {
public:
  explicit PlantPen(MeshBuilder& b) : b(b), submesh(std::exchange(b.submesh, kPlants)), first(b.VertexCount()) {}
  ~PlantPen() { b.submesh = submesh; }

  /// Lays a cutting over what has been added, whose coordinates run from 0 to 1; it is repeated `times` upward.
  void Cover(const Cutting& cutting, float times = 1) const {
    for (int i = first; i < b.VertexCount(); ++i) {
      Vec2& uv = b.Draft().uv[size_t(i)];
      uv = cutting.At(uv.x, uv.y * times);
    }
  }

private:
  MeshBuilder& b;
  int submesh, first;
};

/// An upright picture of something that stands at `foot`, and leans.
void Stand(MeshBuilder& b, Vec3 foot, Vec3 side, Vec3 rise, const Cutting& cutting, Color paint) {
  const Vec3 normal = Normalize(rise + kUp);
  const int first = b.Paint(WithAlpha(Shade(paint, 0.7f), 0)).Vertex(foot - side, normal, cutting.At(0, 0));
  b.Vertex(foot + side, normal, cutting.At(1, 0));
  b.Paint(WithAlpha(Shade(paint, 1.15f), 0.5f)).Vertex(foot + side + rise, normal, cutting.At(1, 1));
  b.Vertex(foot - side + rise, normal, cutting.At(0, 1));
  b.Face(first, first + 3, first + 2, first + 1);
}

/// Two rows of leaflets that fold down from the rib, as it arches out of the crown. The picture is widest at the bend.
void Frond(MeshBuilder& b, Vec3 crown, float heading, float lift, float length) {
  constexpr float kBend = 0.42f;
  constexpr Color kGreen = Hex(0x76A343), kWithered = Hex(0xB8935C);
  const Vec3 out = Euler(0, heading, 0) * kForward, across = Cross(kUp, out);
  // The old leaves below are dull, or withered, and all are dark near the heart.
  const Color leaf = lift < kWitheredLift ? kWithered : Shade(kGreen, 0.62f + 0.34f * std::min(lift, 1.0f));
  const auto corner = [&](float t, float side) {
    const Vec3 rib = crown + (out * t * (1 - 0.15f * t) + kUp * (lift * t - 0.75f * t * t)) * length;
    const Vec3 leaflets = (across * side - kUp * (0.45f * std::abs(side))) * (0.23f * length);
    b.Paint(WithAlpha(Shade(leaf, 0.6f + 0.55f * t), t));
    return b.Vertex(rib + leaflets, Normalize(kUp + out * (0.5f * t) + across * (0.6f * side)),
                    kFrond.At(t, 0.5f + 0.5f * side));
  };
  const int root = corner(0, 0), left = corner(kBend, -1), rib = corner(kBend, 0), right = corner(kBend, 1);
  const int tip = corner(1, 0);
  b.Face(root, left, rib).Face(root, rib, right).Face(left, tip, rib).Face(rib, tip, right);
}

/// A side of a rock.
struct Facet {
  Vec3 outward;
  float distance;  ///< Of its plane from the middle.
};

/// Blocks break along planes.
std::vector<Facet> Cleave(RandomStream random) {
  constexpr int kFacets = 10;
  std::vector<Facet> block;
  for (int i = 0; i < kFacets; ++i) {
    const float up = 1 - 1.7f * (float(i) + 0.5f) / kFacets;
    const float heading = kGoldenAngle * float(i) + random.Range(-30.0f, 30.0f);
    const float distance = random.Range(0.66f, 1.0f);
    block.push_back({Around(heading, std::sqrt(1 - up * up), up), distance});
  }
  return block;
}

/// The side that one meets first on the way out, and how far that way it is.
Facet SideTowards(Vec3 way, const std::vector<Facet>& block) {
  Facet nearest{way, 1.25f};
  for (const Facet& facet : block) {
    const float towards = Dot(way, facet.outward);
    if (towards > 0 && facet.distance / towards < nearest.distance) nearest = {facet.outward, facet.distance / towards};
  }
  return nearest;
}

/// Marks what has been added since `first`; shaders/flora.glsl leaves out what does not grow where the fleet is. A tall
/// plant also tells to the metre where it has its `root`, which is not to be more than 500 away.
void GrowsOnly(MeshBuilder& b, int first, Climes where, std::optional<Vec3> root = {}) {
  std::vector<Vec2>& marks = b.Draft().uv2;
  marks.resize(size_t(first));
  const float place = root ? (std::round(root->x) + 512) * 1024 + std::round(root->z) + 512 : 0;
  marks.resize(size_t(b.VertexCount()), Vec2(float(where), place));
}

}  // namespace

void Trunk(MeshBuilder& b, const std::vector<Vec3>& path, float fromRadius, float toRadius, Color bark) {
  constexpr float kBarkMetres = 11;
  const PlantPen pen(b);
  b.Paint(WithAlpha(bark, 0)).Tube(path, fromRadius, toRadius, fromRadius > 0.38f ? 6 : 4);
  pen.Cover(kBark, Distance(path.front(), path.back()) / kBarkMetres);
}

void Palm(MeshBuilder& b, Vec3 foot, float height, float leanHeading) {
  constexpr float kRootMetres = 0.9f;
  constexpr int kFronds = 20, kDead = 2;
  constexpr Color kBarkPaint = Hex(0xA98F6E, 0), kMaple = Hex(0x6E8F3C);
  const Vec3 lean = Euler(0, leanHeading, 0) * kForward * (0.22f * height);
  std::vector<Vec3> trunk{foot - kUp * kRootMetres};
  for (const float t : {0.45f, 1.0f}) trunk.push_back(foot + kUp * (height * t) + lean * (t * (2 - t)));
  const int palm = b.VertexCount();
  Trunk(b, trunk, 0.36f, 0.2f, kBarkPaint);
  {
    const PlantPen pen(b);
    for (int i = 0; i < kFronds; ++i) {
      // The young ones stand up straight, and the others lie the lower the older they are.
      const float age = 1 - float(i) / kFronds;
      const float lift = i < kDead ? -0.9f : Lerp(1.45f, -0.15f, age);
      Frond(b, trunk.back(), leanHeading + kGoldenAngle * float(i), lift, i < kDead ? 3.1f : 3.7f + 1.4f * age);
    }
  }
  GrowsOnly(b, palm, Climes::south, foot);

  // In the north a maple stands in its place.
  const int maple = b.VertexCount();
  const Vec3 fork = foot + kUp * (0.5f * height);
  Trunk(b, {foot - kUp * kRootMetres, fork + kUp}, 0.38f, 0.25f, Shade(kBarkPaint, 0.7f));
  Shrub(b, fork, 0.4f * height, kMaple);
  GrowsOnly(b, maple, Climes::north, foot);
}

void Shrub(MeshBuilder& b, Vec3 foot, float radius, Color leaves, Vec3 ground) {
  constexpr Color kFoliage = Hex(0x4F8534);
  const int sprays = radius > 1.4f ? 7 : 4;
  RandomStream random(int(foot.x * 37) + int(foot.z * 91) + int(radius * 53));
  const PlantPen pen(b);
  const Quat lie = FromToRotation(kUp, ground);
  const Vec3 heart = foot + ground * (0.3f * radius);
  for (int i = 0; i < sprays; ++i) {
    // Blossoms have leaves between them. The last spray lies on top.
    const Color spray = leaves.r > leaves.g && i % 3 == 1 ? kFoliage : leaves;
    const bool top = i + 1 == sprays;
    const float heading = 360.0f * float(i) / float(sprays - 1) + random.Range(-20.0f, 20.0f);
    const float rise = top ? 80 : random.Range(15.0f, 45.0f);
    const float reach = radius * random.Range(0.4f, 0.62f);
    const float half = radius * std::max(random.Range(0.55f, 0.85f), top ? 0.9f : 0.62f);
    const float light = random.Range(0.8f, 1.1f);
    const Vec3 out = lie * (Euler(-rise, heading, 0) * kForward);
    const Vec3 across = Normalize(Cross(ground, out)), up = Cross(out, across);
    const int first = b.VertexCount();
    for (const Vec2& corner : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)}) {
      const Vec3 at = heart + out * reach + (across * corner.x + up * corner.y) * half;
      b.Paint(WithAlpha(Shade(spray, light * (1 + 0.25f * (at.y - heart.y) / radius)), corner.y > 0 ? 0.4f : 0));
      b.Vertex(at, at - heart + kUp * (0.4f * radius),
               kSprays[i % 2].At(0.5f + 0.5f * corner.x, 0.5f + 0.5f * corner.y));
    }
    b.Face(first, first + 1, first + 2, first + 3);
  }
}

void Tuft(MeshBuilder& b, Vec3 foot, float height, float heading, Color grass) {
  const PlantPen pen(b);
  for (const float turn : {0.0f, 90.0f}) {
    const Vec3 side = Around(heading + turn, 0.6f * height);
    Stand(b, foot, side, kUp * height, kGrass[int(heading) % 2], grass);
  }
}

void Fern(MeshBuilder& b, Vec3 foot, float height, Color leaves) {
  constexpr int kLeaves = 6;
  const PlantPen pen(b);
  for (int i = 0; i < kLeaves; ++i) {
    const float heading = 360.0f * float(i) / kLeaves, reach = i % 2 ? 0.75f : 0.3f;
    const Vec3 rise = Around(heading, reach * height, (i % 2 ? 0.75f : 1.05f) * height);
    Stand(b, foot, Around(heading + 90, 0.6f * height), rise, kFern, Shade(leaves, i % 2 ? 1 : 0.85f));
  }
}

void Grow(MeshBuilder& b, Herb herb, Vec3 foot, float height, float heading) {
  const int first = b.VertexCount();
  {
    const PlantPen pen(b);
    for (const float turn : {0.0f, 120.0f, 240.0f}) {
      const Vec3 rise = Around(heading + turn, 0.3f * height, height);
      Stand(b, foot, Around(heading + turn + 90, 0.62f * height), rise, kHerbs[size_t(herb)], kAsPainted);
    }
  }
  if (herb != Herb::flowers) GrowsOnly(b, first, Climes::south);
}

void PackingCase(MeshBuilder& b, Vec3 foot, float size) {
  const PlantPen pen(b);
  const Vec3 half = (kRight + kForward) * (size / 2), rise = kUp * size;
  b.Paint(kAsPainted);
  for (const float yaw : {0.0f, 90.0f, 180.0f, 270.0f}) {
    const Vec3 left = Euler(0, yaw, 0) * half, right = Euler(0, yaw - 90, 0) * half;
    b.Quad(foot + left, foot + left + rise, foot + right + rise, foot + right);
  }
  const Vec3 side = Euler(0, 90, 0) * half, lid = foot + rise;
  b.Quad(lid - half, lid - side, lid + half, lid + side);
  pen.Cover(kCase);
}

void Cask(MeshBuilder& b, Vec3 foot, float height) {
  constexpr int kSides = 7;
  const auto ring = [&](float up, float radius) { return Vec2(radius, up) * height; };
  const PlantPen pen(b);
  const Mat4 place = std::exchange(b.transform, b.transform * Compose(foot, kNoRotation, kOne));
  b.Paint(kAsPainted).Lathe({ring(0, 0.34f), ring(0.5f, 0.42f), ring(1, 0.34f)}, kSides);
  b.Paint(Shade(kAsPainted, 0.8f)).Lathe({ring(0.95f, 0.34f), ring(0.95f, 0)}, kSides);
  b.transform = place;
  pen.Cover(kStaves);
}

void Balustrade(MeshBuilder& b, Vec3 foot, float length, Color paint) {
  constexpr float kPictureMetres = 10, kHeight = 0.9f;
  const PlantPen pen(b);
  b.Paint(WithAlpha(paint, 0));
  const auto side = [&](Vec3 from, Vec3 to) {
    b.Quad(from, from + kUp * kHeight, to + kUp * kHeight, to, {0, 0}, {Distance(from, to) / kPictureMetres, 1});
  };
  const Vec3 left = foot - kRight * (length / 2), right = foot + kRight * (length / 2);
  side(right + kForward, left + kForward);
  side(right, right + kForward);
  side(left + kForward, left);
  pen.Cover(kBalusters);
}

void Pile(MeshBuilder& b, Wares wares, Vec3 foot, Vec3 size) {
  constexpr float kLip = 0.45f;
  const PlantPen pen(b);
  const auto corner = [&](float x, float y, float z) { return foot + Vec3(x - 0.5f, y, z) * size; };
  b.Paint(kAsPainted);
  b.Quad(corner(1, 0, 1), corner(1, kLip, 1), corner(0, kLip, 1), corner(0, 0, 1), {0, 0}, {1, kLip});
  b.Quad(corner(1, kLip, 1), corner(1, 1, 0), corner(0, 1, 0), corner(0, kLip, 1), {0, kLip}, {1, 1});
  for (const float x : {0.0f, 1.0f})
    b.Quad(corner(x, 0, 0), corner(x, 1, 0), corner(x, kLip, 1), corner(x, 0, 1), {0.1f, 0}, {0.4f, 1});
  pen.Cover(kWares[size_t(wares)]);
}

void Boulder(MeshBuilder& b, Vec3 centre, Vec3 radii, Color stone) {
  constexpr float kLowest = 0.3f;  // What lies deeper is never seen.
  const float girth = std::max(radii.x, radii.z);
  const bool large = girth > 1.2f;
  const int around = large ? 8 : 6, rows = around / 2;
  // The picture goes round to and fro, so that it has no seam.
  const int period = large ? 4 : 6;
  const float tall = girth > 3 ? 0.6f : large ? 0.4f : 0.25f;
  const std::vector<Facet> block = Cleave(RandomStream(int(centre.x * 37) + int(centre.z * 91) + int(radii.y * 53)));
  const PlantPen pen(b);
  const int first = b.VertexCount();
  for (int row = 0; row <= rows; ++row) {
    const float v = Lerp(kLowest, 1, float(row) / float(rows));
    for (int column = 0; column <= around; ++column) {
      const Vec3 out = Around(-360 * float(column) / float(around), std::sin(v * kPi), -std::cos(v * kPi));
      const auto [normal, reach] = SideTowards(out, block);
      b.Paint(WithAlpha(Shade(stone, 0.78f + 0.3f * v + 0.1f * normal.y), 0));
      // Each turn a little higher than the last, or they would mirror each other.
      const float shift = 0.09f * std::sin(2 * kPi * float(column) / float(around));
      b.Vertex(centre + out * reach * radii, (normal + out * 0.15f) / radii,
               kRock.At(std::abs(2 * float(column % period) / float(period) - 1) * std::sin(v * kPi),
                        tall * v + shift + 0.13f * float(first % 7)));
    }
  }
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < around; ++column) {
      const int corner = first + row * (around + 1) + column, above = corner + around + 1;
      b.Face(corner, above, corner + 1);
      if (row + 1 < rows) b.Face(above, above + 1, corner + 1);
    }
  }
}

void Cactus(MeshBuilder& b, const std::vector<Vec3>& stem, float radius, Color skin) {
  constexpr int kSides = 12;  // A crest and a furrow for each rib.
  constexpr float kFurrow = 0.76f, kPictureMetres = 4.5f;
  constexpr Vec2 kDome[] = {{0.5f, 0.88f}, {0.85f, 0.55f}, {1, 0}};  // How far beyond the stem, and how thick.
  std::vector<Vec3> spine = stem;
  std::vector<float> girth(stem.size(), 1.0f);
  const Vec3 tip = Normalize(stem.back() - stem[stem.size() - 2]);
  for (const Vec2& ring : kDome) {
    spine.push_back(stem.back() + tip * (ring.x * radius));
    girth.push_back(ring.y);
  }

  MeshBuilder fluted;
  fluted.Tube(spine, radius, radius, kSides);
  Mesh& mesh = fluted.Draft();
  float length = 0;
  for (size_t ring = 0; ring < spine.size(); ++ring) {
    if (ring > 0) length += Distance(spine[ring], spine[ring - 1]);
    for (int side = 0; side <= kSides; ++side) {
      const size_t corner = ring * (kSides + 1) + size_t(side);
      const Vec3 out = mesh.normals[corner];
      mesh.vertices[corner] -= out * (radius * (1 - girth[ring] * (side % 2 ? kFurrow : 1)));
      mesh.normals[corner] = Normalize(out * (girth[ring] + 0.1f) + tip * (1 - girth[ring]));
      // The picture shows one rib, whose crest is in the middle.
      mesh.uv[corner] = kRib.At(side % 4 == 1 ? 0 : side % 4 == 3 ? 1 : 0.5f, length / kPictureMetres);
    }
  }
  const PlantPen pen(b);
  b.Paint(WithAlpha(skin, 0)).Append(*fluted.Build());
}

}  // namespace Masonry
