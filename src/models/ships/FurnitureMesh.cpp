// Furnishes a ship's decks and sides.
#include "models/ships/ShipMeshes.h"

using namespace Finishes;

namespace {

// Builds three separate meshes: the furniture of decks and sides, the deckhouse, and the paddle
// wheels. Furnisher::Build first places fittings that stand on the deck, moving the pen with
// StandAt so that they are drawn about their own foot. It then resets the pen, and the rest is
// drawn in ship coordinates, with the side fittings inside BothSides, which mirrors them. Parts
// marked by b.fine are left out of a coarse mesh. FunnelTop and PaddleAxle give positions that the
// drawing here uses as well, so the two stay in step.
constexpr float kPaddleWidthMetres = 1.8f;

/// An open boat, keel at the origin.
void BuildBoat(Joinery& b, float length, Color sheerStrake) {
  // A boat 8 long has a half-breadth of 1.12 and a depth of 1.04.
  const float half = length * 0.14f, depth = length * 0.13f;
  // Traces one fore-and-aft line of the starboard side, with breadth and height as shares of the
  // full size. The breadth falls to nothing at both ends, so the mirrored halves meet; the height
  // gains a quarter there for the sheer. Lower lines are shorter, down to 0.85 of the length at
  // the keel, which rakes the stem and stern.
  const auto line = [&](float breadth, float height) {
    return Trace(b.fine ? 6 : 3, [&](float t) {
      const float end = 2 * t - 1;
      return Vec3(half * breadth * (1 - std::pow(std::abs(end), 2.8f)), depth * height * (1 + 0.25f * end * end),
                  length / 2 * end * (0.85f + 0.15f * height));
    });
  };
  b.BothSides([&] {
    b.Paint(Finish(kWhiteLead, Pattern::planks));
    b.Strip(line(0.4f, 0), line(0.95f, 0.7f), kRight);
    b.Paint(sheerStrake);
    b.Strip(line(0.95f, 0.7f), line(1, 1), kRight);
    b.Paint(Finish(kOak, Pattern::planks));
    // The inside, from a floor a quarter of the depth above the keel up to the gunwale that the
    // sheer strake ends on.
    b.Strip(line(0, 0.25f), line(1, 1), kUp);
  });
  if (!b.fine) return;
  b.Paint(kPine);
  for (const float at : {-0.22f, 0.0f, 0.22f})
    b.Panel({0, depth * 0.92f, at * length}, kRight * half * 0.85f, kForward * 0.13f, kUp);
}

class Furnisher {
public:
  Furnisher(const ShipLayout& layout, Joinery& joinery)
      : ship(layout), hull(layout.hull), design(layout.design), b(joinery) {}

  void Build() {
    for (const ShipLayout::Berth& hatch : ship.hatches) LayHatch(hatch);
    if (ship.boat) {
      StandAt(ship.boat->station, 0.2f);
      BuildBoat(b, ship.boat->metres, Finish(design.accent));
    }
    if (ship.tryworks) BuildTryworks();
    if (b.fine) AddSmallGear();
    // The fittings above leave the pen at their own station. What follows works in ship
    // coordinates and would be drawn out of place without this.
    b.Place(kZero);
    if (ship.funnel) RaiseFunnel();
    if (design.Has(Feature::awning)) SpreadAwning();
    b.BothSides([&] {
      if (b.fine) StowAlongBulwark();
      if (design.Has(Feature::paddles)) BuildPaddleBox();
      if (design.Has(Feature::whaleboats)) SwingOutBoats();
      if (b.fine) SetLadders();
    });
  }

private:
  /// Puts the pen on the deck, tilted with its sheer.
  void StandAt(float station, float above = 0) {
    const float level = hull.DeckLevel(station);
    const Vec3 along = hull.Centre(station + 0.02f, level) - hull.Centre(station - 0.02f, level);
    // Replaces the transform outright, so calls do not add up, but one made inside BothSides would
    // lose the mirroring.
    b.transform = Compose(hull.OnDeck(station) + kUp * above, LookRotation(along));
  }

  void LayHatch(ShipLayout::Berth hatch) {
    // A beam of 9 gives a width of 1.8; from 12 upward it stays at 2.4. The hatch is 0.3 shorter
    // than its berth.
    const float width = std::min(0.2f * design.beam, 2.4f), length = hatch.metres - 0.3f;
    StandAt(hatch.station);
    if (b.fine) {
      b.Paint(kDarkOak);
      // Sunk 0.1 so that no gap shows beneath. That puts the top at 0.22, just under the grating
      // at 0.25.
      b.Chest(kUp * -0.1f, {width, 0.32f, length});
    }
    b.Paint(Finish(kGloom, Pattern::grating));
    b.Panel(kUp * 0.25f, kForward * (length / 2 - 0.12f), kRight * (width / 2 - 0.12f), kUp);
  }

  void AddSmallGear() {
    if (ship.capstan) {
      StandAt(ship.capstan->station);
      b.Paint(kRedLead).Lathe({{0.55f, 0}, {0.34f, 0.5f}, {0.36f, 0.8f}}, 8);
      b.Paint(kOak).Tube(kUp * 0.8f, kUp * 1.02f, 0.55f, 0.52f, 8);
    }
    for (const ShipLayout::Berth& store : ship.stores) {
      StandAt(store.station);
      b.Barrel({-0.38f, 0, -0.15f}, 0.85f);
      b.Paint(Finish(kPine, Pattern::planks));
      b.Chest({0.4f, 0, 0.1f}, {0.7f, 0.6f, 0.8f});
    }
    for (const MastDesign& mast : ship.rig.Mast) RailMast(mast);
    StandAt(ship.helm);
    b.Paint(kDarkOak);
    b.Chest({0, 0, 0.3f}, {0.24f, 1.12f, 0.4f});
    // Comes last among the gear because the figurehead sets a transform of its own, away from the
    // deck.
    if (design.bow == BowStyle::head || design.bow == BowStyle::beak || design.bow == BowStyle::clipper)
      CarveFigurehead();
  }

  /// The pin rail abaft a mast, hung with the falls of its halyards.
  void RailMast(const MastDesign& mast) {
    // A ship 30 long with a beam of 8 has posts 0.81 either side of the centre line and 0.71 abaft
    // the mast.
    const float half = 0.25f + 0.07f * design.beam, aft = -0.35f - 0.012f * design.length;
    StandAt(mast.at);
    b.Paint(kRedLead).Beam({-half - 0.15f, 0.7f, aft}, {half + 0.15f, 0.7f, aft}, {0.2f, 0.1f});
    for (const float x : {-half, half}) b.Chest({x, 0, aft}, {0.16f, 0.95f, 0.16f});
    b.Paint(kHemp);
    for (const float x : {-0.45f * half, 0.45f * half}) b.Tube({x, 0.2f, aft}, {x, 0.8f, aft}, 0.13f, 0.05f, 4, false);
  }

  /// Coils of rope and racks of shot, wherever no gun needs the room.
  void StowAlongBulwark() {
    // Counts what has been placed, not the stations tried, so coils and racks go on alternating
    // across the gaps left for guns.
    int stowed = 0;
    for (float station = 0.14f; station < 0.82f; station += hull.Span(2.7f)) {
      // Guns set in the wall take up no room on deck and are passed over.
      const auto crowds = [&](const ShipLayout::Gun& gun) {
        return !gun.inWall && std::abs(gun.station - station) < hull.Span(0.9f);
      };
      const float level = hull.DeckLevel(station), clear = hull.Span(1.6f);
      if (std::ranges::any_of(ship.broadside, crowds)) continue;
      // Skips places within 1.6 metres of a change of deck level, which also leaves room for the
      // ladders.
      if (hull.DeckLevel(station - clear) != level || hull.DeckLevel(station + clear) != level) continue;
      const Vec3 place = hull.Inside(station, level) - kRight * 0.55f;
      if (++stowed % 2) {
        b.Paint(kHemp).Tube(place, place + kUp * 0.22f, 0.42f, 0.36f, 7);
        // Stands 0.03 above the coil, so that its dark top reads as the hollow in the middle.
        b.Paint(kDarkOak).Tube(place + kUp * 0.2f, place + kUp * 0.25f, 0.18f, 0.16f, 5);
      } else {
        b.Paint(kOak);
        b.Chest(place, {0.45f, 0.18f, 1.1f});
        b.Paint(kIron);
        for (const float along : {-0.33f, 0.0f, 0.33f})
          b.Tube(place + Vec3(0, 0.18f, along), place + Vec3(0, 0.4f, along), 0.17f, 0.05f, 4, false);
      }
    }
  }

  /// A winged figure leaning into the wind.
  void CarveFigurehead() {
    const float size = 0.4f + 0.027f * design.length;
    const Quat lean = Euler(design.bow == BowStyle::head ? 36 : 52, 0, 0);
    // Works back from the tip: the figure's own point (0, 0.6, -0.06), once leaned and scaled,
    // falls exactly on HeadTip. The lean and size can change without parting it from the bow.
    b.transform = Compose(ShipMeshes::HeadTip(hull) - lean * Vec3(0, 0.6f, -0.06f) * size, lean, Vec3(size));
    b.Paint(design.Has(Feature::gilding) || design.gunDecks > 0 ? kGilt : kWhiteLead);
    b.Lathe({{0.02f, -0.45f}, {0.19f, 0.2f}, {0.12f, 0.55f}, {0.19f, 0.82f}, {0.05f, 0.95f}}, 6);
    b.Sphere({0, 1.06f, 0.02f}, Vec3(0.125f), 6);
    b.BothSides([&] {
      const std::array<Vec3, 4> wing{
          {{0.15f, 0.88f, -0.05f}, {0.36f, 0.75f, -0.55f}, {0.34f, -0.05f, -0.7f}, {0.15f, 0.45f, -0.1f}}};
      b.Panel(wing, kRight);
      // A panel is drawn for one facing, so a thin wing needs a second with the opposite normal.
      b.Panel(wing, -kRight);
    });
  }

  void SetLadders() {
    const std::vector<HullShape::Deck>& decks = hull.Decks();
    b.Paint(Finish(kOak, Pattern::planks));
    // Starts at the second deck, as each ladder joins a deck to the one before it; a ship with a
    // single deck gets none.
    for (size_t i = 1; i < decks.size(); ++i) {
      // Positive when the earlier deck is the higher one, so that the steps run forward over the
      // lower deck; negative turns them aft.
      const float facing = Sign(decks[i - 1].level - decks[i].level);
      const Vec3 top = hull.Inside(decks[i].from, std::max(decks[i - 1].level, decks[i].level)) - kRight * 0.55f;
      // A step of 1.4 gives 3 treads, 1.05, 0.7 and 0.35 high, and the deck itself makes the last
      // rise. At least one tread is built, however small the step.
      const int steps = std::max(1, RoundToInt(design.step / 0.35f) - 1);
      for (int step = 1; step <= steps; ++step) {
        const float height = design.step * float(steps + 1 - step) / float(steps + 1);
        // Each tread is a solid block standing on the lower deck, so nothing is open beneath it.
        b.Chest(top + Vec3(0, -design.step, facing * 0.26f * (float(step) - 0.5f)), {0.7f, height, 0.26f});
      }
    }
  }

  /// The brick furnace and pots where a whaler boils her oil.
  void BuildTryworks() {
    StandAt(ship.tryworks->station);
    b.Paint(Finish(Hex(0x9A4A34), Pattern::planks));
    b.Chest(kZero, {3, 1.3f, 2.4f});
    b.Paint(kIron);
    b.BothSides([&] {
      b.Tube({0.7f, 1.3f, 0.2f}, {0.7f, 1.55f, 0.2f}, 0.5f, 0.6f, b.Sides(8));
      b.Chest({0.7f, 1.3f, -0.9f}, {0.4f, 1.2f, 0.4f});
    });
  }

  void SwingOutBoats() {
    // Within BothSides the transform carries the mirroring. It has to be kept and multiplied in,
    // or both boats would land on one side, and put back before the next davits are drawn.
    const Mat4 side = b.transform;
    const float length = 0.2f * design.length;
    for (const float station : {0.3f, 0.66f}) {
      const Vec3 keel = hull.Point(station, hull.rail - 0.2f) + kRight * 1.35f;
      b.Paint(kWhiteLead);
      for (const float end : {-0.35f, 0.35f}) {
        // The foot sits just outside the hull, 1 below the rail, and the head comes directly over
        // the keel. The fall then drops 1.5 and ends 0.7 above the keel, inside the boat.
        const Vec3 foot = keel + Vec3(-1.3f, -0.8f, end * length), head = foot + Vec3(1.3f, 3, 0);
        b.Tube({foot, foot + kUp * 2.4f, head - kRight * 0.7f, head, head - kUp * 1.5f}, 0.11f, 0.03f, b.Sides(4));
      }
      b.transform = side * Compose(keel);
      BuildBoat(b, length, Finish(Hex(0x2F5578)));
      b.transform = side;
    }
  }

  /// The canopy over a galley's poop.
  void SpreadAwning() {
    const HullShape::Deck& poop = hull.Decks().front();
    constexpr int kCloths = 6;
    // Half an ellipse from the starboard rail over to the port one, 1.7 high. It spans both sides
    // by itself, so the awning is drawn outside BothSides. Neighbouring cloths share a hoop and
    // leave no gap.
    const auto hoop = [&](int index) {
      const Vec3 rail =
          hull.Point(Lerp(poop.from, 0.55f * poop.to, float(index) / kCloths), poop.level + design.bulwark);
      return Trace(b.Sides(8), [&](float t) {
        return Vec3(rail.x * std::cos(kPi * t), rail.y + 1.7f * std::sin(kPi * t), rail.z);
      });
    };
    for (int i = 0; i < kCloths; ++i) {
      b.Paint(i % 2 ? kWhiteLead : Finish(design.accent));
      b.Strip(hoop(i), hoop(i + 1), kUp);
      // The same strip facing down, for anyone looking up from the deck.
      b.Strip(hoop(i), hoop(i + 1), -kUp);
    }
  }

  void RaiseFunnel() {
    const Vec3 foot = hull.OnDeck(ship.funnel->station), top = ShipMeshes::FunnelTop(ship),
               band = Lerp(foot, top, 0.82f);
    b.Paint(Finish(design.accent)).Tube(foot, band, 0.8f, 0.75f, b.Sides(12), false);
    // Starts slightly wider than the painted part ends, 0.77 against 0.75, so the cap laps over
    // it.
    b.Paint(kIron).Tube(band, top, 0.77f, 0.9f, b.Sides(12));
    b.Paint(Finish(kWhiteLead, Pattern::panelling));
    b.Chest(foot, {2.6f, 1, 2.8f});
  }

  void BuildPaddleBox() {
    const float radius = ship.PaddleRadius() + 0.3f;
    // The outer face of the box. PaddleWheels puts the wheel's outer edge at half the beam plus
    // kPaddleWidthMetres, and the 0.15 keeps the two apart: with a beam of 8, 5.95 against 5.8.
    const Vec3 hub = ShipMeshes::PaddleAxle(ship) + kRight * (design.beam / 2 + kPaddleWidthMetres + 0.15f);
    // Half a circle from forward, over the top, to aft. A share of 0 gathers it into the hub,
    // which closes the innermost ring.
    const auto arc = [&](float share) {
      return Trace(b.Sides(10),
                   [&](float t) { return hub + Vec3(0, std::sin(kPi * t), std::cos(kPi * t)) * radius * share; });
    };
    // Shifted in by 2.3 from a face 1.95 outside the half-beam, so the inner edge ends 0.35 within
    // it and no gap shows along the side.
    const Path rim = arc(1), inboard = Shifted(rim, -kRight * (kPaddleWidthMetres + 0.5f));
    b.Paint(Finish(kWhiteLead, Pattern::panelling));
    b.Strip(rim, inboard, kUp);
    b.Strip(inboard, Path(rim.size(), WithX(hub, inboard[0].x)), -kRight);
    b.Paint(kIron);
    b.Strip(rim, arc(0.82f), kRight);
    b.Paint(Finish(kWhiteLead, Pattern::panelling));
    b.Strip(arc(0.82f), arc(0.3f), kRight);
    b.Paint(kGilt);
    b.Strip(arc(0.3f), arc(0), kRight);
    // Runs from 0.1 outside the hub to 2.3 inside it, and 0.8 past the box fore and aft.
    b.Paint(kIron).Box(hub - kRight * 1.1f, {kPaddleWidthMetres + 0.6f, 0.22f, 2 * radius + 1.6f});
  }

  const ShipLayout& ship;
  const HullShape& hull;
  const ShipDesign& design;
  Joinery& b;
};

void BuildRoom(Joinery& b, Vec3 floor, Vec3 size) {
  b.Paint(Finish(Coat::cabinWall, Pattern::panelling));
  // Starts 0.4 below the floor and is made as much taller, so the top stays at size.y while the
  // base sinks into a deck that slopes with its sheer.
  b.Chest(floor - kUp * 0.4f, size + kUp * 0.4f);
  // A room 5 long gets 4 windows a side, centred 0.625 and 1.875 either way from its middle.
  const int windows = b.fine ? std::max(1, RoundToInt(size.z / 1.3f)) : 0;
  b.BothSides([&] {
    for (int i = 0; i < windows; ++i) {
      const Vec3 sill =
          floor + Vec3(size.x / 2 + 0.04f, 0.5f * size.y, size.z * ((float(i) + 0.5f) / float(windows) - 0.5f));
      const Vec3 along = kForward * 0.3f, up = kUp * 0.3f * size.y;
      b.Window({sill - along, sill + along, sill + along + up, sill - along + up}, kRight);
    }
  });
  b.Paint(Finish(Coat::cabinRim));
  for (const float end : {-1.0f, 1.0f})
    b.Panel(floor + Vec3(0, 0.42f * size.y, end * (size.z / 2 + 0.04f)), kRight * 0.35f, kUp * 0.42f * size.y,
            kForward * end);
}

/// Tiled, with eaves that curl up at the corners.
void BuildPagodaRoof(Joinery& b, Vec3 base, Vec3 size) {
  for (int side = 0; side < 4; ++side) {
    const Quat turn = Euler(0, 90.0f * float(side), 0);
    // Traces one level course along a side, with its reach and height as shares of size. The curl
    // grows with the square of the distance from the middle: the eaves sit at -0.1 there and at
    // 0.2 at the corners.
    const auto course = [&](float reach, float height, float curl) {
      return Trace(b.fine ? 4 : 1, [&](float t) {
        const float across = 2 * t - 1;
        // Scaled after the turn, so that width and length stay on their own axes and the four
        // sides meet over an oblong room.
        return base + turn * Vec3(across * reach, height + curl * across * across, reach) * size;
      });
    };
    const Path eaves = course(0.74f, -0.1f, 0.3f), waist = course(0.4f, 0.3f, 0.05f);
    b.Paint(Finish(Coat::cabinSide, Pattern::panelling));
    b.Strip(eaves, waist, kUp);
    b.Strip(waist, course(0.04f, 1, 0), kUp);
    b.Paint(Finish(Coat::cabinRim));
    b.Strip(eaves, course(0.4f, 0, 0), -kUp);
    if (b.fine) b.Paint(kGilt).Tube(eaves, 0.07f, 0.07f, 3);
  }
}

}  // namespace

std::shared_ptr<Mesh> ShipMeshes::Furniture(const ShipLayout& ship) {
  return Joinery::Make([&](Joinery& b) { Furnisher(ship, b).Build(); });
}

// Reads ship.house without a check, so call it just for ships that have one.
std::shared_ptr<Mesh> ShipMeshes::House(const ShipLayout& ship) {
  return Joinery::Make([&](Joinery& b) {
    const Vec3 floor = ship.hull.OnDeck(ship.house->station);
    // A ship 40 long gets a house 1.9 high, and from 56 upward the height stays at 2.3.
    const Vec3 size{0.32f * ship.design.beam, std::min(0.9f + 0.025f * ship.design.length, 2.3f),
                    ship.house->metres - 0.3f};
    BuildRoom(b, floor, size);
    if (ship.design.bow == BowStyle::junk) {
      // The roof's height follows the width of the room, at 0.35 of it, rather than the height of
      // the walls.
      BuildPagodaRoof(b, floor + kUp * size.y, WithY(size, 0.35f * size.x));
    } else {
      b.Paint(Finish(Coat::cabinSide, Pattern::deckPlanks));
      b.Chest(floor + kUp * size.y, {size.x + 0.3f, 0.12f, size.z + 0.3f});
    }
  });
}

// Needs ship.funnel to be set. For a length of 50 the top is 10 above the deck and 0.9 aft of the
// foot, which gives the funnel its rake.
Vec3 ShipMeshes::FunnelTop(const ShipLayout& ship) {
  return ship.hull.OnDeck(ship.funnel->station) + Vec3(0, 0.2f, -0.018f) * ship.design.length;
}

Vec3 ShipMeshes::PaddleAxle(const ShipLayout& ship) {
  // The axle is 0.72 of the radius above y = 0, so the lowest 0.28 of the wheel reaches below it.
  return WithY(ship.hull.Centre(ShipLayout::kPaddleStation, 0), 0.72f * ship.PaddleRadius());
}

// Both wheels in one mesh, built about an axle along x through the origin, so it has to be placed
// at PaddleAxle to sit inside the boxes.
std::shared_ptr<Mesh> ShipMeshes::PaddleWheels(const ShipLayout& ship) {
  constexpr int kFloats = 10;
  const float radius = ship.PaddleRadius(), middle = (ship.design.beam + kPaddleWidthMetres) / 2;
  return Joinery::Make([&](Joinery& b) {
    b.Paint(kRedLead);
    for (int i = 0; i < kFloats; ++i) {
      b.Place(kZero, {360.0f * float(i) / kFloats, 0, 0});
      b.BothSides([&] {
        // The float's centre is half its height short of the radius, so its outer edge lies on the
        // wheel's rim.
        b.Box({middle, radius - 0.35f, 0}, {kPaddleWidthMetres, 0.7f, 0.08f});
        const Vec3 hub = kRight * (middle + kPaddleWidthMetres / 2 - 0.1f);
        if (b.fine) b.Tube(hub, hub + kUp * radius, 0.07f, 0.07f, 3, false);
      });
    }
  });
}
