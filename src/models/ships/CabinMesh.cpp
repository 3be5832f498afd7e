// Glazes and carves a ship's stern.
#include "models/ships/ShipMeshes.h"

using namespace Finishes;

namespace {

// Builds the mesh of a stern from the hull's shape and the ship's design. SternCarver::Build finds
// the heights of the window rows, glazes them, adds balconies, quarter galleries or wings
// according to the style, and closes the top with the taffrail and lanterns. Most parts take their
// points from At, which follows the transom's edge, and their heights from a row's centre and
// windowHalf. The paint set on the Joinery holds until the next Paint, so each part sets its own
// before it draws.
constexpr float kStoreyMetres = 1.85f;

// A share of the half-breadth at the stern rail. CarveTaffrail and LanternPlace both use it, so
// the lantern stays clear of the crown when these factors change.
float CrownHeight(const HullShape& hull) {
  return hull.Point(0, hull.RailLevel(0)).x * (hull.design.stern == SternStyle::round ? 1.1f : 0.24f);
}

class SternCarver {
public:
  // Keeps references to the shape, its design and the joinery, so they must outlive the carver. A
  // deck 3.5 up gives windowHalf 0.35; low and high sterns stop at 0.2 and 0.48.
  SternCarver(const HullShape& shape, Joinery& joinery)
      : hull(shape), design(shape.design), b(joinery), windowHalf(Clamp(0.1f * hull.DeckLevel(0), 0.2f, 0.48f)) {}

  void Build() {
    const std::vector<float> rows = WindowLevels();
    for (const float level : rows) GlazeRow(level);
    if (design.stern == SternStyle::gallery) {
      // The bottom row gets no balcony, and a stern with a single row has none.
      for (size_t i = 0; i + 1 < rows.size() && i < 2; ++i) BuildBalcony(rows[i]);
      // Two gun decks and four rows give the lower three. The min keeps the iterator from running
      // past the beginning when there are fewer rows than that. The order from the top down is
      // kept, as BuildQuarterGallery relies on it.
      const std::vector<float> lowest(rows.end() - std::min<ptrdiff_t>(std::ssize(rows), design.gunDecks + 1),
                                      rows.end());
      b.BothSides([&] { BuildQuarterGallery(lowest); });
    }
    if (design.stern == SternStyle::wings) b.BothSides([&] { BuildWing(); });
    CarveTaffrail(rows.front());
    HangLanterns();
  }

private:
  /// From the top down.
  std::vector<float> WindowLevels() const {
    // There is at least this one row, which is why Build may call front() unchecked. Levels mark
    // the middle of a window.
    std::vector<float> levels{hull.DeckLevel(0) - (hull.deck < 2 ? 0.3f : windowHalf + 0.1f)};
    const bool storeyed = design.stern == SternStyle::gallery || design.stern == SternStyle::junk;
    // Tests the row about to be added, not the last one. From 6 with the tuck at 1, the rows are
    // 6, 4.15 and 2.3; the next would be 0.45, under the limit of 1.9.
    while (storeyed && levels.back() - kStoreyMetres > hull.tuck + 0.9f)
      levels.push_back(levels.back() - kStoreyMetres);
    return levels;
  }

  /// A point abaft the transom; `across` runs from -1 at its port edge to 1.
  Vec3 At(float across, float level, float proud = 0.05f) const {
    // The edge is looked up at the point's own level, so panels narrow with the transom. Values a
    // little past 1, such as 1.02, overhang the edge.
    const Vec3 corner = hull.Point(0, level);
    return {corner.x * across, corner.y, corner.z - proud};
  }
  std::array<Vec3, 4> Field(float left, float right, float low, float high, float proud) const {
    return {At(left, low, proud), At(right, low, proud), At(right, high, proud), At(left, high, proud)};
  }
  Color Ornament() const {
    return design.Has(Feature::gilding) || design.stern == SternStyle::gallery ? Finish(design.accent, Pattern::carving)
                                                                               : Finish(Coat::cabinSide);
  }
  Color Trim() const { return design.Has(Feature::gilding) ? kGilt : Finish(Coat::cabinSide); }

  void GlazeRow(float level) {
    const float low = level - windowHalf, high = level + windowHalf;
    b.Paint(Finish(Coat::cabinWall));
    // The wall stands 0.05 proud, the apron 0.06 and the windows 0.1, so that the layers do not
    // fight for the same depth.
    b.Panel(Field(-1, 1, low, high, 0.05f), -kForward);
    // A half-breadth of 3 and windowHalf of 0.4 give 3 / 0.51, which rounds to 6 windows.
    const int windows = std::max(2, RoundToInt(At(1, level).x / (0.25f + 0.65f * windowHalf)));
    for (int i = 0; i < windows; ++i) {
      // Maps a share of window i's bay to a position across the stern. Glazing from 0.15 to 0.85
      // leaves the rest as the pier between windows.
      const auto across = [&](float share) { return Lerp(-0.94f, 0.94f, (float(i) + share) / float(windows)); };
      b.Window(Field(across(0.15f), across(0.85f), low + 0.06f, high - 0.06f, 0.1f), -kForward,
               {2, windowHalf > 0.4f ? 3 : 2});
    }
    if (design.stern == SternStyle::gallery) {
      b.Paint(Ornament());
      b.Panel(Field(-1, 1, low - 0.5f, low, 0.06f), -kForward);
    }
    if (!b.fine) return;
    b.Paint(Trim());
    for (const float edge : {low - 0.04f, high + 0.04f}) b.Beam(At(-1.02f, edge), At(1.02f, edge), {0.24f, 0.09f});
  }

  void BuildBalcony(float level) {
    const float floor = level - windowHalf - 0.55f;
    const int steps = b.fine ? 6 : 2;
    // The depth is 0.55 of its full value at the ends and full in the middle; a depth of 0 traces
    // the foot of the balcony on the transom itself.
    const auto arc = [&](float depth) {
      return Trace(steps,
                   [&](float t) { return At(2.04f * t - 1.02f, floor, depth * (0.55f + 0.45f * std::sin(kPi * t))); });
    };
    Path edge = arc(1.25f);
    Path wall = arc(0);
    // The edge takes the wall's end points so that the balcony's sides return to the transom. The
    // wall then repeats its own ends, which keeps the two paths equal in length for Strip to pair.
    // The edge must be extended first.
    edge.insert(edge.begin(), wall.front());
    edge.push_back(wall.back());
    wall.insert(wall.begin(), edge.front());
    wall.push_back(edge.back());
    const Path rail = Shifted(edge, kUp * 0.7f);
    b.Paint(Ornament());
    b.Strip(edge, rail, -kForward);
    b.Paint(Shaded(Finish(Coat::cabinRim), 0.7f));
    b.Strip(edge, Shifted(wall, {0, -0.35f, 0.1f}), -kUp);
    if (!b.fine) return;
    b.Strip(edge, rail, kForward);
    b.Paint(kPine);
    b.Strip(edge, wall, kUp);
    b.Paint(Trim()).Tube(rail, 0.07f, 0.07f, 3).Tube(edge, 0.07f, 0.07f, 3);
  }

  /// The outline of the bay that stands out from the quarter at a level; no `depth` lies flat on the side.
  Path Bay(float level, float depth) const {
    const float length = hull.Span(0.045f * design.length + 0.9f);
    // Takes a share of the bay's length forward and a share of its depth outward. The outline has
    // five points at whatever level, so bays at different heights can be joined point to point.
    const auto side = [&](float share, float out) { return hull.Point(share * length, level) + kRight * out * depth; };
    return {side(0, 0), side(0, 0.8f), side(0.38f, 0.9f), side(0.74f, 0.65f), side(1, 0)};
  }

  void BuildQuarterGallery(const std::vector<float>& rows) {
    const float depth = 0.055f * design.beam + 0.15f;
    for (const float level : rows) {
      const Path sill = Bay(level - windowHalf, depth), lintel = Bay(level + windowHalf, depth);
      const bool lowest = level == rows.back();
      // An upper row's apron reaches down exactly to the lintel of the row below; the lowest hangs
      // 0.5 under its sill.
      const Path apron = Bay(level - (lowest ? windowHalf + 0.5f : kStoreyMetres - windowHalf), depth);
      b.Paint(Ornament());
      b.Strip(apron, sill, kRight);
      for (size_t i = 0; i + 1 < sill.size(); ++i)
        b.Window({sill[i], sill[i + 1], lintel[i + 1], lintel[i]}, i == 0 ? -kForward : kRight, {2, 2});
      if (b.fine) b.Paint(Trim()).Tube(sill, 0.06f, 0.06f, 3).Tube(lintel, 0.07f, 0.07f, 3);
      if (!lowest) continue;
      b.Paint(Finish(Coat::cabinRim));
      // A path that repeats one point draws the strip's far side together, so the gallery tapers
      // to a tip against the hull. The eaves close upward in the same way.
      b.Strip(Path(apron.size(), hull.Point(hull.Span(0.9f), level - windowHalf - 1.4f)), apron, kRight);
    }
    const Path eaves = Bay(rows.front() + windowHalf, depth);
    b.Paint(Finish(Coat::cabinSide));
    b.Strip(eaves, Path(eaves.size(), hull.Point(hull.Span(0.8f), rows.front() + windowHalf + 0.85f)), kRight + kUp);
  }

  /// The sides of a Mediterranean stern run on past the transom, with a grating between them.
  void BuildWing() {
    const float floor = hull.DeckLevel(0) + 0.1f;
    const Vec3 root = At(1, floor, 0), top = At(1, hull.RailLevel(0), 0);
    // For a ship 30 long the wing runs 3 aft and rises 0.9, while drawing in by a quarter of the
    // half-breadth.
    const Vec3 end = root + Vec3(-0.25f * root.x, 0.03f * design.length, -0.1f * design.length);
    const std::array<Vec3, 4> board{root, end, end + kUp * 0.45f, top};
    b.Paint(Finish(design.accent, Pattern::carving));
    b.Panel(board, kRight);
    b.Paint(Finish(Coat::cabinWall));
    b.Panel(board, -kRight);
    b.Paint(Finish(kGloom, Pattern::grating));
    // Covers just the half out to the centre line, since BothSides supplies the other.
    for (const Vec3& out : {kUp, -kUp}) b.Panel({root, end, WithX(end, 0), WithX(root, 0)}, out);
    b.Paint(Trim()).Tube({top, board[2], WithX(board[2], 0)}, 0.09f, 0.09f, b.Sides(4));
  }

  void CarveTaffrail(float topRow) {
    const float base = topRow + windowHalf + 0.08f, rail = hull.RailLevel(0), crown = CrownHeight(hull);
    const int steps = b.fine ? 8 : 4;
    // A junk's stern sweeps up at its corners; a western one is crowned in the middle.
    const auto rise = [&](float t) {
      return design.stern == SternStyle::junk ? 1.6f * Square(2 * t - 1) : std::sin(kPi * t);
    };
    const Path foot = Trace(steps, [&](float t) { return At(2 * t - 1, base); });
    // The rise leans aft by design.counter for each unit of height. LanternPlace repeats this
    // slope, so change both together.
    const Path arch = Trace(
        steps, [&](float t) { return At(2 * t - 1, rail) + Vec3(0, 1, -design.counter) * (crown * rise(t) + 0.05f); });
    b.Paint(design.stern == SternStyle::windows && !design.Has(Feature::gilding)
                ? Finish(design.accent, Pattern::planks)
                : Finish(design.accent, Pattern::carving));
    b.Strip(foot, arch, -kForward);
    b.Paint(Finish(Coat::cabinWall));
    b.Strip(foot, arch, kForward);
    if (!b.fine) return;
    const float radius = 0.05f + 0.006f * design.beam;
    b.Paint(Trim()).Tube(arch, radius, radius, 4);
    b.BothSides([&] { b.Tube({At(1, hull.tuck), At(1, hull.deck), At(1, base), arch.back()}, radius, radius, 4); });
    if (design.stern == SternStyle::windows) return;
    const float badge = std::min(0.4f * (rail + crown - base), 0.4f * arch.back().x);
    // Index 4 is the middle because a fine mesh has 8 steps, and a coarse one has already
    // returned.
    b.Paint(kGilt).Sphere(Lerp(foot[4], arch[4], 0.52f), {badge, badge, 0.22f}, 8);
  }

  // Draws in units of the lantern's size, with its base at the foot, and sets the pen back at the
  // end so that later parts are not scaled.
  void HangLantern(Vec3 foot, float size) {
    b.Place(foot, kZero, Vec3(size));
    if (b.fine) b.Paint(kIron).Tube({0, -0.5f, 0.5f}, {0, 0.05f, 0}, 0.04f, 0.04f, 3, false);
    const int sides = b.fine ? 6 : 4;
    for (int i = 0; i < sides; ++i) {
      const Vec3 from = Euler(0, 360.0f * float(i) / float(sides), 0) * kForward;
      // The next corner round, so that neighbouring panes share an edge.
      const Vec3 to = Euler(0, 360.0f / float(sides), 0) * from;
      b.Window({from * 0.2f, to * 0.2f, to * 0.32f + kUp * 0.7f, from * 0.32f + kUp * 0.7f}, from + to, {1, 1});
    }
    b.Paint(kGilt).Lathe({{0.36f, 0.7f}, {0.14f, 0.9f}, {0, 1.2f}}, sides);
    b.Place(kZero);
  }

  void HangLanterns() {
    const float size = 0.35f + 0.017f * design.length;
    HangLantern(ShipMeshes::LanternPlace(hull), size);
    if (design.gunDecks == 0 || !b.fine) return;
    for (const float across : {-0.85f, 0.85f}) HangLantern(At(across, hull.RailLevel(0) + 0.6f, 0.4f), 0.8f * size);
  }

  const HullShape& hull;
  const ShipDesign& design;
  Joinery& b;
  const float windowHalf;  // half a window's height
};

}  // namespace

std::shared_ptr<Mesh> ShipMeshes::Cabin(const ShipLayout& ship) {
  return Joinery::Make([&](Joinery& b) { SternCarver(ship.hull, b).Build(); });
}

Vec3 ShipMeshes::LanternPlace(const HullShape& hull) {
  // A junk's taffrail does not rise in the middle, so its lantern hangs from the plain rail.
  const float crown = hull.design.stern == SternStyle::junk ? 0 : CrownHeight(hull);
  return hull.Centre(0, hull.RailLevel(0)) + Vec3(0, crown + 0.3f, -0.4f - crown * hull.design.counter);
}
