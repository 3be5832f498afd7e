/*
 * Builds the cloth of each kind of sail as a grid mesh. Each public function describes its sail as
 * a `Cut`: a surface over u and v from 0 to 1, with the rules that map its points to the emblem
 * and to metres of cloth. The inner `Sew` samples that surface, stitches the rows together and
 * adds any spars; the outer one links several finenesses of it into one mesh with levels of
 * detail.
 */
#include "models/ships/SailMeshes.h"

#include "models/ships/Joinery.h"

namespace {

constexpr Color kBatten = Hex(0x40342A);
constexpr Color kBattenShade = Hex(0xBDB2A8);
// The second texture coordinate of spar vertices, which have no place on the cloth.
constexpr Vec2 kNotCloth{0, -10};
constexpr float kCloseUpMetres = 70;
constexpr int kLugPanels = 6;

struct Cut {
  int columns, rows;
  std::function<Vec3(float u, float v)> point;
  /// Where on the emblem a point of the cloth lies; the whole sail if there is no such function.
  std::function<Vec2(Vec3 point)> emblem;
  /// Metres across the seams, and from the edge that has the reef bands.
  std::function<Vec2(Vec3 point, float u, float v)> cloth;
  std::function<void(Joinery&)> spars;
  /// Every other row lies in the shade of a batten.
  bool battened = false;
};

// Rises from 0 at t = 0 to 1 at the middle and back to 0. Rounding can leave the sine just below 0
// at t = 1, and `Sew` would get NaN from its square root without the clamp.
float Arch(float t) { return std::max(std::sin(kPi * t), 0.0f); }

/// `fineness` multiplies the cut's columns and rows.
std::shared_ptr<Mesh> Sew(const Cut& cut, float fineness) {
  Joinery b(fineness < 1 ? Detail::coarse : Detail::fine);
  const int columns = TruncateToInt(float(cut.columns) * fineness), rows = TruncateToInt(float(cut.rows) * fineness);
  std::vector<Vec2> clothMetres;
  for (int row = 0; row <= rows; ++row)
    for (int column = 0; column <= columns; ++column) {
      const float u = float(column) / float(columns), v = float(row) / float(rows);
      const Vec3 point = cut.point(u, v);
      // Weathered towards the edges.
      const float fresh = std::sqrt(Arch(u) * Arch(0.08f + 0.8f * v));
      const Color cloth = Lerp(Rgb(0.86f, 0.81f, 0.72f), kWhite, fresh);
      // Even rows lie on the battens only at fineness 1, where a lug has two rows to a panel. At
      // half fineness each row is a batten, so none is shaded.
      b.Paint(cut.battened && b.fine && row % 2 == 0 ? cloth * kBattenShade : cloth);
      b.Vertex(point, kUp, cut.emblem ? cut.emblem(point) : Vec2(u, v));
      clothMetres.push_back(cut.cloth(point, u, v));
    }
  for (int row = 0; row < rows; ++row) b.Stitch(row * (columns + 1), columns + 1, false);
  Mesh& mesh = b.Draft();
  // The cloth must be the first thing in the mesh: this list has one entry for each vertex so far,
  // and the resize below pads it for those that the spars add.
  mesh.uv2 = std::move(clothMetres);
  if (cut.spars) cut.spars(b);
  mesh.uv2.resize(mesh.vertices.size(), kNotCloth);
  mesh.RecalculateNormals();
  return b.Build();
}

std::shared_ptr<Mesh> Sew(const Cut& cut) {
  const std::shared_ptr<Mesh> usual = Joinery::Link(Sew(cut, 1), Joinery::kCoarseBeyondMetres, Sew(cut, 0.5f));
  // A battened sail gets no closer level: with doubled rows, every other even row would lie
  // between two battens and be shaded wrongly.
  return cut.battened ? usual : Joinery::Link(Sew(cut, 2), kCloseUpMetres, usual);
}

}  // namespace

std::shared_ptr<Mesh> SailMeshes::Square(float headWidth, float footWidth, float drop, bool loose) {
  const float depth = 0.26f * std::min(footWidth, 1.25f * drop);
  const float emblemSize = 0.86f * std::min((headWidth + footWidth) / 2, drop);
  const auto point = [=](float u, float v) {
    const float across = 2 * u - 1, middle = 1 - across * across;
    const float halfWidth = Lerp(headWidth, footWidth, v) / 2 * (1 - 0.035f * Arch(v));
    // Zero along the head, which stays on its yard. At v = 1 the corners of a fixed foot are zero
    // too, while those of a loose one swing out by 0.5 * Arch(0.8) = 0.29 of the depth.
    const float belly = 0.72f * middle * Arch(0.78f * v) + (loose ? 0.5f * Arch(0.8f * v) : 0.38f * Arch(v));
    // The foot is cut in a curve: its middle hangs 0.87 of the drop, its corners the whole.
    return Vec3(across * halfWidth, drop * (0.13f * v * v * middle - v), depth * belly);
  };
  return Sew({6, 5, point, [=](Vec3 at) { return Vec2(at.x, at.y + 0.45f * drop) / emblemSize + 0.5f; },
              [=](Vec3, float u, float v) { return Vec2((u - 0.5f) * footWidth, v * drop); }, nullptr});
}

std::shared_ptr<Mesh> SailMeshes::Triangle(Vec3 tack, Vec3 head, Vec3 clew, Vec3 lee) {
  const float depth = 0.15f * Distance(tack, clew);
  const Vec3 leech = Normalize(head - clew), acrossSeams = Cross(leech, kRight);
  // Columns follow the cloths, from the tack to the leech; rows rise from the foot to the laced edge.
  const auto point = [=](float u, float v) {
    // Starts short of the tack, as the first column would otherwise shrink to a single point.
    const float run = Lerp(0.02f, 1, u);
    const Vec3 flat = Lerp(Lerp(tack, clew, run), Lerp(tack, head, run), v);
    // Hollows the leech towards the tack and lifts the foot. Both terms vanish at v = 1, so the
    // laced edge stays straight.
    const Vec3 hollow = (tack - flat) * 0.05f * Arch(v) * u + (head - clew) * 0.04f * Arch(u) * (1 - v);
    return flat + hollow + lee * depth * std::sqrt(u) * Arch(0.72f * u) * Arch(0.25f + 0.75f * v);
  };
  return Sew({4, 4, point, nullptr,
              [=](Vec3 at, float, float) { return Vec2(Dot(at, acrossSeams), 50 + Dot(at, leech)); }, nullptr});
}

std::shared_ptr<Mesh> SailMeshes::Gaff(Vec3 clew, Vec3 throat, Vec3 peak) {
  const float depth = 0.11f * Length(clew);
  const auto point = [=](float u, float v) {
    return Lerp(clew * u, Lerp(throat, peak, u), v) - kRight * depth * Arch(0.84f * u) * Arch(0.06f + 0.94f * v);
  };
  // The second cloth coordinate is the height above the line from tack to clew, so it is 0 all
  // along the foot. `clew.z` must not be 0.
  return Sew({6, 4, point, nullptr,
              [=](Vec3 at, float, float) { return Vec2(at.z - 0.15f * at.y, at.y - at.z * clew.y / clew.z); },
              nullptr});
}

std::shared_ptr<Mesh> SailMeshes::Lug(float width, float height) {
  const auto batten = [=](float u, float v) {
    const Vec3 luff{0, 0.76f * height * v, width * (0.24f - 0.06f * v * v)};
    const Vec3 leech{0, height * (0.03f + 0.97f * v), -width * (0.74f + 0.16f * Arch(v) - 0.3f * v * v * v)};
    return Lerp(luff, leech, u) + kRight * (0.3f + 0.07f * width * Arch(u));
  };
  const auto point = [=](float u, float v) {
    const float between = std::abs(std::sin(kPi * v * kLugPanels));
    // Between battens the cloth bulges outwards and the leech is drawn in, which scallops it; on a
    // batten `between` is 0 and the cloth touches the wood.
    return batten(u, v) + Vec3(0.05f * Arch(0.1f + 0.8f * u), 0, 0.025f * u) * width * between;
  };
  const auto spars = [=](Joinery& b) {
    b.Paint(kBatten);
    // The foot has no batten. The last one is the yard and thicker: for a width of 10, a radius of
    // 0.15 against 0.1.
    for (int i = 1; i <= kLugPanels; ++i) {
      const float radius = (i == kLugPanels ? 0.1f : 0.05f) + 0.005f * width;
      b.Tube(Trace(b.fine ? 4 : 2, [&](float u) { return batten(u, float(i) / kLugPanels); }), radius, radius, 3);
    }
  };
  return Sew(
      {4, 2 * kLugPanels, point, nullptr, [](Vec3 at, float, float) { return Vec2(at.z, 50 + at.y); }, spars, true});
}
