/*
 * Draws a ship design from abeam as a flat mesh of coloured triangles. `Show` looks up the design
 * and hands it to a `Draughtsman`, whose methods reduce everything to `Patch`, directly or through
 * `Stroke` and `Sail`, and append to one shared mesh. Everything lies at z = 0, so the order of
 * drawing is what puts hull before masts and masts before headsails. Scaling to the sheet comes
 * last, as it needs the bounds of the whole picture.
 */
#include "models/ships/ShipProfile.h"

#include "engine/render/Renderer.h"
#include "models/ships/ShipDesign.h"

namespace {

// Lengths are fractions of the hull's; the bow points right and the waterline is y = 0.
constexpr Vec2 kSheet{1, 0.8f};
constexpr float kPen = 0.011f;  ///< Half the width of a line, which fades to its edges.
constexpr float kFreeboardMetres = 1.1f;
constexpr float kDeckMetres = 1.9f;
constexpr float kPortSpacingMetres = 3;
constexpr int kHullStations = 12;
/// Yards are braced round, so from abeam they show this share of their length.
constexpr float kBraced = 0.66f;

const Color kInk = Hex(0x2B2118), kTimber = Hex(0x5A3A22), kOchre = Hex(0xD2A94E), kCanvas = Hex(0xFCF4DE),
            kShadedCanvas = Hex(0xE6D3A8), kSea = Hex(0x2F7F8C), kPennant = Hex(0xB3301F);

// Keeps a reference to the design, which must outlive it. Meant for one `Draw`, since the mesh is
// only ever added to.
class Draughtsman {
public:
  explicit Draughtsman(const ShipDesign& design) : design(design), rig(design.Rig()) {}

  std::shared_ptr<Mesh> Draw() {
    DrawHeadsails();
    for (const MastDesign& mast : rig.Mast) DrawForeAndAftSails(mast);
    for (const MastDesign& mast : rig.Mast) DrawMast(mast);
    DrawHull();
    DrawPorts();
    DrawSea();
    FitToSheet();
    return mesh;
  }

private:
  // A fan from the first corner, so the outline must be convex or at least wholly visible from
  // there. The colors repeat if there are fewer than corners; a single one fills the patch.
  void Patch(const std::vector<Vec2>& corners, const std::vector<Color>& colors) {
    const int first = int(mesh->vertices.size());
    for (size_t i = 0; i < corners.size(); ++i) {
      mesh->vertices.emplace_back(corners[i], 0);
      mesh->colors.push_back(colors[i % colors.size()]);
    }
    std::vector<int>& triangles = mesh->Triangles();
    for (int i = 2; i < std::ssize(corners); ++i) triangles.insert(triangles.end(), {first, first + i - 1, first + i});
  }

  void Stroke(Vec2 from, Vec2 to, Color color = kInk, float pen = kPen) {
    // A line without length has no direction, and normalising it would give NaN.
    if (from == to) return;
    const Vec2 across = glm::normalize(Vec2(from.y - to.y, to.x - from.x)) * pen;
    const Color clear(Vec3(color), 0);
    // Two bands side by side, opaque along the line and clear at their outer edges, which softens
    // the line without a texture.
    for (const Vec2& side : {across, -across}) Patch({from, to, to + side, from + side}, {color, color, clear, clear});
  }

  void Sail(const std::vector<Vec2>& corners) {
    // The third and fourth corners are shaded, so a triangle has one dark corner.
    Patch(corners, {kCanvas, kCanvas, kShadedCanvas, kShadedCanvas, kCanvas});
    for (size_t i = 0; i < corners.size(); ++i) Stroke(corners[i], corners[(i + 1) % corners.size()], kTimber);
  }

  Vec2 Rail(float station) const {
    // Sheer is 0 amidships and full at the ends, with its own height for bow and stern. By the
    // default design the rail lies at 2.1 / 20 = 0.105 amidships and 2.7 / 20 = 0.135 at the ends.
    const float sheer = (station > 0.5f ? design.sheer.x : design.sheer.y) * Square(2 * station - 1);
    return {station,
            (kFreeboardMetres + design.bulwark + float(design.gunDecks) * kDeckMetres + sheer) / design.length};
  }

  Vec2 Up(const MastDesign& mast, float share) const {
    // Positive rake leans the mast aft, which is to the left.
    return Rail(mast.at) + Vec2(-std::tan(glm::radians(mast.rake)), 1) * mast.height * design.spars * share;
  }

  void DrawHeadsails() {
    if (rig.bowsprit <= 0 || rig.Mast.empty()) return;
    const Vec2 heel = Rail(1), spar = Vec2(1, std::tan(glm::radians(rig.steeve))) * rig.bowsprit * 0.85f;
    const MastDesign& fore = rig.Mast.front();
    Stroke(heel + spar, Up(fore, 0.92f), kTimber, kPen * 0.7f);
    // The outer jib comes first, so the inner one overlaps it. The bowsprit is drawn after both
    // and covers their tacks.
    for (size_t jib = std::min<size_t>(fore.stays.size(), 2); jib > 0; --jib) {
      const Vec2 tack = heel + spar * (0.5f * float(jib) - 0.1f), head = Up(fore, 0.5f + 0.18f * float(jib));
      Sail({tack, glm::mix(tack, head, 0.88f), {glm::mix(tack.x, head.x, 0.62f), tack.y + 0.05f}});
    }
    Stroke(heel - spar * 0.2f, heel + spar, kInk, kPen * 1.5f);
  }

  void DrawForeAndAftSails(const MastDesign& mast) {
    if (mast.gaff > 0) {
      // The gaff sits lower on a mast that also has square sails.
      const Vec2 tack = Up(mast, 0.07f), throat = Up(mast, mast.square > 0 ? 0.42f : 0.6f);
      const Vec2 peak = throat + Vec2(-0.68f, 0.36f) * mast.gaff;
      if (mast.gaffTopsail) Sail({throat, Up(mast, 0.96f), peak});
      Sail({tack, throat, peak, tack + Vec2(-mast.gaff, 0.02f)});
    }
    if (mast.lateen > 0) {
      const Vec2 sling = Up(mast, 0.66f), yard = Vec2(-0.68f, 0.73f) * mast.lateen;
      // At most 0.45 of the yard lies ahead of the mast, less if its foot would dip below 0.05 of
      // the mast. With a mast of 0.6 and a yard of 1.5 that is 0.61 * 0.6 / (0.73 * 1.5) = 0.33.
      const Vec2 foot = sling - yard * std::min(0.45f, (sling.y - Up(mast, 0.05f).y) / yard.y), peak = foot + yard;
      Sail({foot, peak, {glm::mix(foot.x, peak.x, 0.85f), Up(mast, 0.08f).y}});
      Stroke(foot, peak, kInk, kPen * 1.3f);
    }
    if (mast.lug > 0) DrawBattenedSail(mast);
  }

  void DrawBattenedSail(const MastDesign& mast) {
    constexpr int kPanels = 5;
    const auto edge = [&](int batten, float side) {
      const float share = float(batten) / kPanels;
      // A positive `side` is forward. Higher battens are shorter, down to 0.75 at the top, and
      // tilt more steeply with the after end up.
      return Up(mast, 0.1f + 0.7f * share) + Vec2(side * (1 - 0.25f * Square(share)), -side * share * 0.45f) * mast.lug;
    };
    for (int i = 0; i < kPanels; ++i) Sail({edge(i, 0.22f), edge(i + 1, 0.22f), edge(i + 1, -0.7f), edge(i, -0.7f)});
  }

  void DrawMast(const MastDesign& mast) {
    const Vec2 truck = Up(mast, 1.04f);
    Stroke(Up(mast, 0), truck, kInk, kPen * 1.5f);
    Patch({truck, truck + Vec2(0.11f, -0.015f), truck + Vec2(0, -0.035f)}, {kPennant});
    const float lowest = mast.lower > 0 ? mast.lower : 0.38f;
    float foot = 0.1f, footReach = mast.spread * mast.height * design.spars * kBraced / 2;
    for (int yard = 0; yard < mast.square; ++yard) {
      // The exponent makes the upper sails shallower: three yards hang at 0.38, 0.69 and 0.94. The
      // `max` avoids dividing by zero for a single yard.
      const float head = glm::mix(lowest, 0.94f, std::pow(float(yard) / float(std::max(1, mast.square - 1)), 0.85f));
      const float headReach = footReach * (yard == 0 ? 1 : 0.76f);
      const Vec2 top = Up(mast, head), bottom = Up(mast, foot + 0.015f), arm(headReach, 0), clew(footReach, 0);
      if (yard > 0 || mast.course) {
        Sail({top - arm, top + arm, bottom + clew, bottom + Vec2(0.02f, 0.028f), bottom - clew});
      }
      Stroke(top - arm * 1.1f, top + arm * 1.1f, kInk, kPen * 1.2f);
      // Each sail spreads its foot to the yard below, so this must happen even where the course is
      // left out.
      foot = head;
      footReach = headReach;
    }
  }

  void DrawCastle(float from, float to, float metres) {
    const Vec2 rise(0, metres / design.length);
    const std::vector<Vec2> corners{Rail(from), Rail(from) + rise, Rail(to) + rise, Rail(to)};
    Patch(corners, {design.accent});
    // Leaves out the closing edge along the rail.
    for (size_t i = 0; i + 1 < corners.size(); ++i) Stroke(corners[i], corners[i + 1]);
  }

  void DrawHull() {
    // Each castle is painted from the rail to its full height, so the highest goes first and the
    // lower ones stay visible in front of it.
    for (size_t i = design.aft.size(); i > 0; --i) DrawCastle(0, design.aft[i - 1], design.step * float(i));
    for (size_t i = design.fore.size(); i > 0; --i) DrawCastle(1, 1 - design.fore[i - 1], design.step * float(i));
    if (design.Has(Feature::paddles)) Stroke(Rail(0.62f), Rail(0.62f) + Vec2(0, 0.2f), kInk, kPen * 4);
    const auto keel = [&](float station) {
      // The waterline is shorter than the rail by the overhang at each end. With the default
      // design it runs from 0.3 * 0.135 + 0.02 = 0.06 to 0.93.
      return Vec2(glm::mix(Rail(0).y * design.counter + 0.02f, 0.97f - Rail(1).y * design.stem, station), 0);
    };
    // Narrow slices let the hull follow the curve of the sheer.
    for (int i = 0; i < kHullStations; ++i) {
      const float aft = float(i) / kHullStations, fore = float(i + 1) / kHullStations;
      Patch({Rail(aft), Rail(fore), keel(fore), keel(aft)}, {kTimber, kTimber, kInk, kInk});
      Stroke(Rail(aft), Rail(fore));
    }
    for (const float end : {0.0f, 1.0f}) Stroke(Rail(end), keel(end));
  }

  void DrawPorts() {
    const int ports = int(design.length / kPortSpacingMetres);
    const Vec2 half(0.45f / design.length, 0);
    // A ship without gun decks still gets one pass, for a thinner band without ports.
    for (int tier = 0; tier < std::max(1, design.gunDecks); ++tier) {
      const Vec2 drop(
          0, (design.bulwark * (design.gunDecks > 0 ? 1.5f : 0.6f) + float(tier) * kDeckMetres) / design.length);
      // Divides by `ports`, but is only called inside the loop, which does not run when that is 0.
      const auto at = [&](int port) { return Rail(0.08f + 0.84f * float(port) / float(ports)) - drop; };
      for (int port = 0; port < ports; ++port) {
        Stroke(at(port), at(port + 1), kOchre, 0.8f / design.length * (design.gunDecks > 0 ? 1 : 0.4f));
        const Vec2 middle = (at(port) + at(port + 1)) / 2.0f;
        if (design.gunDecks > 0) Stroke(middle - half, middle + half, kInk, 0.7f / design.length);
      }
    }
  }

  void DrawSea() {
    constexpr int kSteps = 40;
    const auto wave = [](int step) {
      return Vec2(-0.15f + 1.4f * float(step) / kSteps, 0.007f * std::sin(float(step)));
    };
    for (int step = 0; step < kSteps; ++step) {
      // Fades in and out over six steps at each end, from an opacity of 1/6 to 1.
      const Color wash(Vec3(kSea), std::min(1.0f, float(std::min(step + 1, kSteps - step)) / 6));
      Stroke(wave(step), wave(step + 1), wash, kPen * 2.4f);
    }
  }

  void FitToSheet() {
    // Called first for the bounds that are read next, and again once the vertices have moved.
    mesh->Apply();
    const Bounds drawn = mesh->bounds;
    const float scale = std::min(kSheet.x / drawn.Size().x, kSheet.y / drawn.Size().y);
    const Vec3 foot(drawn.Center().x, drawn.min.y, 0);
    // One scale for both axes keeps the proportions. The picture is centred sideways and stands on
    // the lower edge of the sheet, at y = -0.4.
    for (Vec3& vertex : mesh->vertices) vertex = (vertex - foot) * scale - Vec3(0, kSheet.y / 2, 0);
    mesh->Apply();
  }

  const ShipDesign& design;
  const RigDesign rig;
  std::shared_ptr<Mesh> mesh = std::make_shared<Mesh>();
};

}  // namespace

void ShipProfile::Show(Renderer* picture, int typeID) {
  if (!picture) return;
  const std::optional<ShipDesign> design = ShipDesign::Find(typeID);
  // An id without a design clears the picture, so the ship shown before does not linger.
  picture->mesh = design ? Draughtsman(*design).Draw() : nullptr;
}
