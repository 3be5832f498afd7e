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
constexpr Cutting kFrond{266, 8, 1012, 184}, kSprays[] = {{264, 200, 584, 520}, {600, 200, 920, 520}};
constexpr Cutting kRib{938, 204, 1014, 516}, kGrass[] = {{260, 566, 508, 774}, {520, 566, 762, 774}};
constexpr Cutting kFern{800, 600, 992, 778};
constexpr Cutting kHerbs[] = {{272, 838, 508, 1016}, {526, 820, 778, 1016}, {794, 820, 1014, 1016}};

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

/// Two rows of leaflets that fold down from the rib, as it arches out of the crown. The young ones stand up straight.
void Frond(MeshBuilder& b, Vec3 crown, float heading, float lift, float length) {
  const int joints = lift > 1 ? 1 : 2;
  constexpr Color kGreen = Hex(0x7FB043), kWithered = Hex(0xC8A468);
  const Vec3 out = Euler(0, heading, 0) * kForward, across = Cross(kUp, out);
  const int first = b.VertexCount();
  for (int joint = 0; joint <= joints; ++joint) {
    const float t = float(joint) / float(joints);
    const Vec3 rib = crown + (out * t * (1 - 0.15f * t) + kUp * (lift * t - 0.8f * t * t)) * length;
    // The old leaves below are dull, or withered, and all are dark near the heart.
    const Color leaf = lift < 0 ? kWithered : Shade(kGreen, 0.66f + 0.4f * std::min(lift, 1.0f));
    b.Paint(WithAlpha(Shade(leaf, 0.72f + 0.4f * t), t));
    for (const float side : {-1.0f, 0.0f, 1.0f}) {
      const Vec3 leaflets = (across * side - kUp * (0.55f * std::abs(side))) * (0.2f * length);
      b.Vertex(rib + leaflets, Normalize(kUp + out * (0.5f * t) + across * (0.6f * side)),
               kFrond.At(t, 0.5f + 0.5f * side));
    }
  }
  for (int corner = first; corner < first + 3 * joints; corner += 3) {
    b.Face(corner, corner + 3, corner + 4, corner + 1).Face(corner + 1, corner + 4, corner + 5, corner + 2);
  }
}

/// Marks what has been added since `first`; shaders/flora.glsl leaves out what does not grow where the fleet is.
void GrowsOnly(MeshBuilder& b, int first, Climes where) {
  std::vector<Vec2>& marks = b.Draft().uv2;
  marks.resize(size_t(first));
  marks.resize(size_t(b.VertexCount()), Vec2(float(where), 0));
}

}  // namespace

void Palm(MeshBuilder& b, Vec3 foot, float height, float leanHeading) {
  constexpr float kBarkMetres = 11;
  constexpr int kFronds = 9, kYoung = 4;
  constexpr Color kBarkPaint = Hex(0xA98F6E, 0), kMaple = Hex(0x6E8F3C);
  const Vec3 lean = Euler(0, leanHeading, 0) * kForward * (0.22f * height);
  std::vector<Vec3> trunk;
  for (const float t : {0.0f, 0.45f, 1.0f}) trunk.push_back(foot + kUp * (height * t) + lean * (t * (2 - t)));
  const int palm = b.VertexCount();
  {
    const PlantPen pen(b);
    b.Paint(kBarkPaint).Tube(trunk, 0.36f, 0.2f, 4);
    pen.Cover(kBark, height / kBarkMetres);
    for (int i = 0; i < kFronds; ++i) {
      const float lift = i == 0 ? -0.6f : 0.05f + 0.95f * float(i) / kFronds;
      Frond(b, trunk.back(), leanHeading + kGoldenAngle * float(i), lift, i == 0 ? 3.2f : 4.9f);
    }
    for (int i = 0; i < kYoung; ++i) {
      Frond(b, trunk.back(), leanHeading + 40 + kGoldenAngle * float(i), 1.2f + 0.25f * float(i), 3.6f);
    }
  }
  GrowsOnly(b, palm, Climes::south);

  // In the north a maple stands in its place.
  const int maple = b.VertexCount();
  const Vec3 fork = foot + kUp * (0.5f * height);
  {
    const PlantPen pen(b);
    b.Paint(Shade(kBarkPaint, 0.7f)).Tube({foot, fork + kUp}, 0.4f, 0.25f, 3);
    pen.Cover(kBark, 0.5f);
  }
  Shrub(b, fork, 0.4f * height, kMaple);
  GrowsOnly(b, maple, Climes::north);
}

void Shrub(MeshBuilder& b, Vec3 foot, float radius, Color leaves) {
  const int sprays = radius > 1.4f ? 7 : 4;
  RandomStream random(int(foot.x * 37) + int(foot.z * 91) + int(radius * 53));
  const PlantPen pen(b);
  const Vec3 heart = foot + kUp * (0.3f * radius);
  for (int i = 0; i < sprays; ++i) {
    // The last lies on top.
    const bool top = i + 1 == sprays;
    const float heading = 360.0f * float(i) / float(sprays - 1) + random.Range(-20.0f, 20.0f);
    const float rise = top ? 75 : random.Range(5.0f, 45.0f);
    const float reach = radius * random.Range(0.4f, 0.62f);
    const float half = radius * random.Range(0.55f, 0.85f);
    const float light = random.Range(0.8f, 1.1f);
    const Vec3 out = Euler(-rise, heading, 0) * kForward;
    const Vec3 across = Normalize(Cross(kUp, out)), up = Cross(out, across);
    const int first = b.VertexCount();
    for (const Vec2& corner : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)}) {
      const Vec3 at = heart + out * reach + (across * corner.x + up * corner.y) * half;
      b.Paint(WithAlpha(Shade(leaves, light * (1 + 0.25f * (at.y - heart.y) / radius)), corner.y > 0 ? 0.4f : 0));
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
  constexpr Color kOwnColours{0.68f};
  const int first = b.VertexCount();
  {
    const PlantPen pen(b);
    for (const float turn : {0.0f, 120.0f, 240.0f}) {
      const Vec3 rise = Around(heading + turn, 0.3f * height, height);
      Stand(b, foot, Around(heading + turn + 90, 0.62f * height), rise, kHerbs[size_t(herb)], kOwnColours);
    }
  }
  if (herb != Herb::flowers) GrowsOnly(b, first, Climes::south);
}

Vec2 RockPicture(float across, float up) { return kRock.At(across, up); }

void Boulder(MeshBuilder& b, Vec3 centre, Vec3 radii, Color stone) {
  constexpr int kFacets = 10;
  constexpr float kLowest = 0.3f;  // What lies deeper is never seen.
  const bool large = std::max(radii.x, radii.z) > 1.2f;
  const int around = large ? 8 : 6, rows = around / 2;
  // The picture goes round to and fro, so that it has no seam.
  const int period = large ? 4 : 6;
  const float tall = large ? 0.4f : 0.25f;
  // Blocks break along planes, so each point lies on the nearest of some.
  RandomStream random(int(centre.x * 37) + int(centre.z * 91) + int(radii.y * 53));
  std::vector<Vec4> facets;
  for (int i = 0; i < kFacets; ++i) {
    const float up = 1 - 1.7f * (float(i) + 0.5f) / kFacets;
    const float heading = kGoldenAngle * float(i) + random.Range(-30.0f, 30.0f);
    const float distance = random.Range(0.66f, 1.0f);
    facets.emplace_back(Around(heading, std::sqrt(1 - up * up), up), distance);
  }
  const PlantPen pen(b);
  const int first = b.VertexCount();
  for (int row = 0; row <= rows; ++row) {
    const float v = Lerp(kLowest, 1, float(row) / float(rows));
    for (int column = 0; column <= around; ++column) {
      const Vec3 out = Around(-360 * float(column) / float(around), std::sin(v * kPi), -std::cos(v * kPi));
      float reach = 1.25f;
      Vec3 normal = out;
      for (const Vec4& facet : facets) {
        const float towards = Dot(out, Vec3(facet));
        if (towards <= 0 || facet.w / towards >= reach) continue;
        reach = facet.w / towards;
        normal = Vec3(facet);
      }
      b.Paint(WithAlpha(Shade(stone, 0.78f + 0.3f * v + 0.1f * normal.y), 0));
      b.Vertex(centre + out * reach * radii, (normal + out * 0.15f) / radii,
               kRock.At(std::abs(2 * float(column % period) / float(period) - 1) * std::sin(v * kPi),
                        tall * v + 0.13f * float(first % 7)));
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
