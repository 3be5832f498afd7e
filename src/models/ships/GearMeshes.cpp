// The gear that every ship carries: guns, wheel, rudder, anchors, ram and flags.
#include "models/ships/ShipMeshes.h"

using namespace Finishes;

namespace {

// Half the side of a port, so the opening is 0.78 m square; the frame and the lid take their sizes
// from it.
constexpr float kPortHalfMetres = 0.39f;

/// A gun on its carriage, about the deck under the carriage's tail, firing along z.
const MeshGenerator deckGun("ship-gun", [] {
  return Joinery::MakeForDeck([](Joinery& b) {
    const Vec3 breech{0, 0.5f, 0.05f}, muzzle{0, 0.54f, 1.85f};
    b.Paint(kIron).Tube(breech, muzzle, 0.17f, 0.1f, b.Sides(6), b.fine);
    // The coarse gun is the barrel alone, so the barrel has to be drawn before this return.
    if (!b.fine) return;
    if (b.closeUp) {
      b.Sphere(breech - kForward * 0.14f, Vec3(0.07f), 8).Tube(breech - kForward * 0.14f, breech, 0.04f, 0.12f, 8);
      for (const float ring : {0.28f, 0.55f, 0.93f}) {
        // Each ring follows the barrel's taper and stands 25 mm out from it: at 0.55 the barrel's
        // radius is 0.1315 and the ring's 0.1565.
        const Vec3 at = Lerp(breech, muzzle, ring), half = kForward * 0.04f;
        const float radius = Lerp(0.17f, 0.1f, ring) + 0.025f;
        b.Tube(at - half, at + half, radius, radius, b.Sides(6));
      }
      b.Paint(kGloom);
      // The bore is a dark square 3 mm ahead of the muzzle, so it does not share a plane with the
      // barrel's end.
      b.Panel(muzzle + kForward * 0.003f, kRight * 0.04f, kUp * 0.04f, kForward);
    }
    b.Paint(kRedLead);
    b.Chest({0, 0.1f, 0.55f}, {0.46f, 0.34f, 0.9f});
    b.Paint(kDarkOak);
    for (const float axle : {0.25f, 0.85f})
      b.Tube({-0.32f, 0.14f, axle}, {0.32f, 0.14f, axle}, 0.15f, 0.15f, b.Sides(5));
  });
});

/// "ship-port open 8 30": a gun port about its middle, in a wall that leans back 8 degrees and faces 30 to the right of
/// z. The gun points along z.
const MeshGenerator gunPort("ship-port", [](std::string_view arguments) -> std::shared_ptr<Mesh> {
  const std::vector<std::string> words = Str::Words(arguments);
  const std::optional<float> lean = words.size() == 3 ? Str::ParseFloat(words[1]) : std::nullopt;
  // The turn is parsed only after the lean has parsed, so the one test below catches a wrong word
  // count and either bad number.
  const std::optional<float> turn = lean ? Str::ParseFloat(words[2]) : std::nullopt;
  if (!turn) return nullptr;
  const bool open = words[0] == "open";
  return Joinery::Make([&](Joinery& b) {
    const Vec3 across = kRight * kPortHalfMetres, up = kUp * kPortHalfMetres;
    // The barrel is drawn before Place, so it keeps to z while the frame, opening and lid tilt and
    // turn with the wall.
    if (open) b.Paint(kIron).Tube(kZero, kForward * 0.85f, 0.17f, 0.12f, b.Sides(5), b.fine);
    b.Place(kZero, {-*lean, *turn, 0});
    if (b.fine) {
      b.Paint(kRedLead);
      b.Panel(kForward * 0.05f, across * 1.13f, up * 1.13f, kForward);
    }
    b.Paint(open ? kGloom : Finish(Coat::portLid, Pattern::planks));
    // The opening lies 5 cm ahead of the frame and covers its middle, leaving a rim of 0.13 * 0.39
    // = 0.05 m in sight.
    b.Panel(kForward * 0.1f, across, up, kForward);
    if (!open || !b.fine) return;
    // The lid spans its centre plus and minus `swing`, so its inner edge falls on the top edge of
    // the opening, as if hinged there, and its outer edge lies 0.70 m further out and 0.35 m
    // higher.
    const Vec3 swing = Vec3(0, 0.45f, 0.9f) * kPortHalfMetres, lid = up + kForward * 0.1f + swing;
    b.Paint(Finish(Coat::portLid));
    b.Panel(lid, across, swing, kUp);
    b.Paint(kRedLead);
    b.Panel(lid, across, swing, -kUp);
  });
});

const MeshGenerator mortar("ship-mortar", [] {
  return Joinery::Make([](Joinery& b) {
    b.Paint(kDarkOak).Tube(kZero, kUp * 0.25f, 0.85f, 0.8f, b.Sides(8));
    b.Place(kUp * 0.3f, {26, 0, 0}).Paint(Finish(Hex(0x8C6B35)));
    b.Lathe({{0.2f, -0.1f}, {0.4f, 0.2f}, {0.38f, 0.8f}, {0.46f, 0.9f}, {0.46f, 0.9f}, {0.28f, 0.9f}}, b.Sides(10));
    // The bore starts at the barrel's last profile point and runs down to a point on the axis,
    // which closes the mouth.
    b.Paint(kGloom).Lathe({{0.28f, 0.9f}, {0, 0.6f}}, b.Sides(10));
  });
});

/// About its axle, which runs along z.
const MeshGenerator wheel("ship-wheel", [] {
  return Joinery::MakeForDeck([](Joinery& b) {
    if (!b.fine) return;
    const Path rim = Trace(b.Sides(16), [](float t) { return Euler(0, 0, 360 * t) * kUp * 0.43f; });
    b.Paint(kOak).Tube(rim, 0.035f, 0.035f, b.Sides(4));
    // Each tube passes through the axle, so four of them at 45 degree steps give eight handles
    // that reach 0.15 m beyond the rim.
    for (int i = 0; i < 4; ++i) {
      const Vec3 handle = Euler(0, 0, 45.0f * float(i)) * kUp * 0.58f;
      b.Tube(-handle, handle, 0.02f, 0.02f, 5);
    }
    b.Paint(kGilt).Tube(kForward * -0.07f, kForward * 0.12f, 0.08f, 0.1f, b.Sides(6));
  });
});

/// Hoisted from its origin and flying towards -x, narrowing to the share `fly` of its height.
/// The missing alpha asks the flag shader for waves.
std::shared_ptr<Mesh> CutBunting(Vec2 size, float fly) {
  constexpr int kColumns = 12, kRows = 2;
  Joinery b;
  b.Paint({1, 1, 1, 0});
  for (int row = 0; row <= kRows; ++row)
    for (int i = 0; i <= kColumns; ++i) {
      const float u = float(i) / kColumns, v = float(row) / kRows;
      // The height shrinks about the middle line as u grows: a pennant 0.2 high with a fly of 0.1
      // ends 0.02 high, from 0.09 to 0.11.
      b.Vertex({-size.x * u, size.y * (0.5f + (v - 0.5f) * Lerp(1, fly, u)), 0}, kForward, {u, v});
    }
  // Row r starts at vertex 13 * r, which holds because nothing went into this Joinery before the
  // grid.
  for (int row = 0; row < kRows; ++row) b.Stitch(row * (kColumns + 1), kColumns + 1, true);
  return b.Build();
}

const MeshGenerator flag("flag", [] { return CutBunting({1.5f, 1}, 1); });
const MeshGenerator pennant("pennant", [] { return CutBunting({2.2f, 0.2f}, 0.1f); });

void ForgeAnchor(Joinery& b, const HullShape& hull) {
  const float size = 0.8f + 0.035f * hull.design.length, station = 0.9f;
  const Vec3 rail = hull.Point(station, hull.rail);
  // The ring hangs 0.45 m outside the wider of two points, the rail and the side one anchor's
  // length below it, so the shank clears a hull that bulges under its rail.
  const Vec3 ring = WithX(rail, std::max(rail.x, hull.Point(station, hull.rail - size).x) + 0.45f);
  const Vec3 crown = ring - kUp * size, arm = Vec3(0, 0.3f, 0.36f) * size;
  const float radius = 0.032f * size;
  b.Paint(kDarkOak).Beam(rail - kRight * 0.6f, ring + Vec3(0.15f, 0.15f, 0), Vec2(0.1f * size));
  b.Tube(ring + Vec3(0, -0.15f, -0.32f) * size, ring + Vec3(0, -0.15f, 0.32f) * size, radius, radius, 4);
  b.Paint(kIron).Tube(ring, crown, radius, radius, 4, false);
  for (const Vec3& fluke : {arm, WithZ(arm, -arm.z)})
    b.Tube({crown, crown + fluke * Vec3(1, 0.3f, 0.65f), crown + fluke}, radius * 1.4f, radius * 0.5f, 4);
}

}  // namespace

std::shared_ptr<Mesh> ShipMeshes::Rudder(const HullShape& hull) {
  return Joinery::Make([&](Joinery& b) {
    const float chord = 0.4f + 0.022f * hull.design.length;
    const Vec3 head = hull.Centre(0, hull.tuck) - hull.Centre(0, 0), heel = kUp * -hull.draft, half = kRight * 0.12f;
    // The origin is on the hinge at the waterline. Both paths list heel, waterline and head in
    // that order, because the strips join them point by point.
    const Path hinge{heel, kZero, head}, edge{heel - kForward * chord, kForward * -chord, head - kForward * 0.3f};
    b.Paint(Finish(Coat::hull));
    b.Strip(Shifted(hinge, half), Shifted(edge, half), kRight);
    b.Strip(Shifted(hinge, -half), Shifted(edge, -half), -kRight);
    b.Strip(Shifted(edge, -half), Shifted(edge, half), -kForward);
  });
}

std::shared_ptr<Mesh> ShipMeshes::Anchors(const HullShape& hull, bool letGo) {
  return Joinery::Make([&](Joinery& b) {
    if (!b.fine) return;
    // Letting go replaces only the starboard anchor with a cable; the port one is drawn in either
    // case.
    if (letGo) {
      const Vec3 hawse = hull.Point(0.975f, 0.75f * hull.deck), water{hawse.x + 1, -0.5f, hawse.z + 2.2f * hawse.y};
      const Vec3 sag = Lerp(hawse, water, 0.5f) - kUp * 0.2f * hawse.y;
      b.Paint(kHemp).Tube(Trace(4, [&](float t) { return Bend(hawse, sag, water, t); }), 0.07f, 0.07f, 4);
    } else {
      ForgeAnchor(b, hull);
    }
    // The mirror has to follow the starboard work, since whatever is drawn after it lands on the
    // port side.
    b.Place(kZero, kZero, {-1, 1, 1});
    ForgeAnchor(b, hull);
  });
}

std::shared_ptr<Mesh> ShipMeshes::Oar(float length, Color blade) {
  Joinery b;
  b.Paint(kPine).Tube(kZero, kRight * 0.76f * length, 0.09f, 0.07f, 3, false);
  b.Paint(Finish(blade));
  for (const Vec3& face : {kForward, -kForward})
    b.Panel(kRight * 0.87f * length, kRight * 0.13f * length, kUp * 0.19f, face);
  return b.Build();
}

std::shared_ptr<Mesh> ShipMeshes::Ram(const HullShape& hull) {
  return Joinery::Make([&](Joinery& b) {
    const float size = 0.25f + 0.011f * hull.design.length;
    // The root starts one `size` inside the stem, so the join is buried; the collar ends up 2.2
    // sizes ahead of it.
    const Vec3 root = hull.Point(1, 0.5f * size) - kForward * size, collar = root + kForward * 3.2f * size;
    b.smooth = false;
    b.Paint(kIron).Tube(root, collar, size, 0.6f * size, 4);
    b.Paint(Finish(Hex(0xB0853C))).Tube(collar, collar + Vec3(0, 0.2f, 2.6f) * size, 0.8f * size, 0.02f, 4);
  });
}
