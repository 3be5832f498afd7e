// Quays, terraces and jetties with all that stands about on them. The sea lies towards +z, and a piece's pavement
// at height 0.
#include "models/land/Masonry.h"

using namespace Masonry;

namespace {

// In metres from a piece's origin. Each row of pieces ends where the one in front of it begins.
constexpr float kPieceWidth = 30;
// Distances along z. The quay's wall and paving run from 7 to 56, and stalls, goods and palms are
// set out around 46.
constexpr float kQuayBack = 7, kQuayEdge = 56, kPromenade = 46;
constexpr float kTerraceBack = 5, kTerraceEdge = 34;
// Measured from the pavement. Jetty doesn't use it, since its water lies at its own height.
constexpr float kWaterline = -6.5f;

constexpr Color kPaving = Finish(0xE0CEAC, Surface::stone);
constexpr Color kWeed = Finish(0x59603F, Surface::stone);
constexpr Color kCanvas = Finish(0xF2E6C6);
constexpr Color kLeaves = Finish(0x4F8534);

// What stands about.

void Goods(MeshBuilder& b, Vec3 at) {
  PackingCase(b, at, 1.7f);
  PackingCase(b, at + Vec3(2.1f, 0, 0.3f), 1.4f);
  // Raised by 1.7, the height of the first case, so it stands on top of that one.
  PackingCase(b, at + Vec3(0.3f, 1.7f, 0), 1.1f);
  for (const Vec3& cask : {Vec3(-1.9f, 0, 0.6f), Vec3(-2.6f, 0, -0.5f), Vec3(-3.2f, 0, 0.8f)}) Cask(b, at + cask, 1.4f);
}

void Stall(MeshBuilder& b, Vec3 at, Color stripe) {
  for (int i = 0; i < 5; ++i)
    Awning(b, at + Vec3(float(i - 2), 3.3f, -1.6f), {1, 0.7f, 3.4f}, i % 2 ? kCanvas : stripe);
  // The awning drops from 3.3 to 2.6 over its 3.4 m, so the posts at the back are 3.2 high and
  // those in front 2.6, ending just beneath the cloth.
  for (const float x : {-2.3f, 2.3f})
    for (const float z : {-1.4f, 1.6f})
      b.Paint(kTimber).Tube(at + Vec3(x, 0, z), at + Vec3(x, z < 0 ? 3.2f : 2.6f, z), 0.08f, 0.08f, 3, false);
  Block(b, at + kForward, {4.2f, 1, 1.3f}, kDeal);
  // Both piles start at height 1, the top of the counter.
  Pile(b, Wares::oranges, at + Vec3(-1, 1, 0.4f), {1.8f, 0.6f, 1.2f});
  Pile(b, Wares::limes, at + Vec3(1, 1, 0.4f), {1.8f, 0.6f, 1.2f});
}

void Lamp(MeshBuilder& b, Vec3 foot) {
  Walls(b, foot, {0.2f, 4, 0.2f}, kIron);
  Walls(b, foot + kUp * 4.0f, {0.55f, 0.7f, 0.55f}, kGlass);
  b.Paint(kIron).Tube(foot + kUp * 4.7f, foot + kUp * 5.1f, 0.5f, 0, 4, false);
}

void Crane(MeshBuilder& b, Vec3 foot) {
  // The rope ends 3 above the foot. The case hangs from 1.5 to 3.1, so its lid hides the rope's
  // end.
  const Vec3 head = foot + kUp * 9.0f, tip = foot + Vec3(2, 11, 7), load = WithY(tip, foot.y + 3);
  Block(b, foot, {3, 0.8f, 3}, kLimestone);
  b.Paint(kTimber).Beam(foot, head, Vec2(0.6f)).Beam(foot + kUp * 2.0f, tip, Vec2(0.45f));
  b.Beam(head, foot + Vec3(-1.5f, 0, -4.5f), Vec2(0.35f)).Beam(head, tip, Vec2(0.14f)).Beam(tip, load, Vec2(0.1f));
  PackingCase(b, load - kUp * 1.5f, 1.6f);
}

/// An open boat that lies along z.
void Boat(MeshBuilder& b, Vec3 at, float heading, int design) {
  // The hull is described around its own middle. The builder keeps this placement until it is
  // reset at the end; without that reset a caller's next parts would land in the boat's frame.
  b.Place(at, {0, heading, 0});
  const std::vector<Vec3> gunwale{{0, 1.15f, 4},       {1.1f, 0.85f, 1.9f},  {1.25f, 0.75f, -0.8f},
                                  {0.8f, 0.9f, -3.4f}, {-0.8f, 0.9f, -3.4f}, {-1.25f, 0.75f, -0.8f},
                                  {-1.1f, 0.85f, 1.9f}};
  std::vector<Vec3> bottom;
  for (const Vec3& point : gunwale) bottom.push_back(WithY(point * 0.72f, 0.1f));
  for (size_t i = 0; i < gunwale.size(); ++i) {
    const size_t next = (i + 1) % gunwale.size();
    // The corners go round the origin, so the sum of two neighbours points away from the middle
    // and serves as the outward direction of that side.
    const Vec3 outward = WithY(gunwale[i] + gunwale[next], 0), draught = kUp * 0.5f;
    // Each side has a painted outer face and a bare inner one. The outer reaches half a metre
    // below the floor, down to -0.4, so the hull dips into the water.
    Face(b.Paint(Joinery(design)), {gunwale[i], gunwale[next], bottom[next] - draught, bottom[i] - draught}, outward);
    Face(b.Paint(kDeal), {gunwale[i], gunwale[next], bottom[next], bottom[i]}, -outward);
  }
  Face(b.Paint(Shade(kDeal, 0.7f)), bottom, kUp);
  for (const float z : {-1.6f, 0.9f}) Floor(b, {0, 0.65f, z}, {2.1f, 0.5f}, kCanvas);
  // Only even designs carry a mast, so a caller chooses it along with the paint.
  if (design % 2 == 0) {
    b.Paint(kTimber).Tube({0, 0, 1}, {0, 7, 1}, 0.12f, 0.07f, 4, false);
    // The sail is brailed up to it.
    b.Paint(kCanvas).Tube({0, 1.6f, 0.85f}, {0, 6.5f, 0.9f}, 0.34f, 0.12f, 4, false);
  }
  b.Place(kZero);
}

/// Planks on piles, from `root` out to sea.
void Pier(MeshBuilder& b, Vec3 root, float length, float width) {
  Block(b, root + Vec3(0, -0.4f, length / 2), {width, 0.4f, length}, kDeal);
  // Piles are set from the seaward end backwards, so the tip has a pair whatever the length. A
  // pier of 24 gets them at 23.6, 18.6, 13.6, 8.6 and 3.6. Their heads rise 0.9 above the deck.
  for (float z = length - 0.4f; z > 0; z -= 5) {
    for (const float side : {-0.5f, 0.5f}) {
      const Vec3 pile = root + Vec3(side * width, 0.9f, z);
      Block(b, pile - kUp * 9.0f, {0.5f, 9, 0.5f}, kTimber);
    }
  }
}

/// A flight along a wall, which falls towards +x.
void Stairs(MeshBuilder& b, Vec3 head, float fall) {
  constexpr float kRiser = 0.6f, kTread = 0.9f;
  // Each step is a solid column from a common foot, 3 below the end of the fall, up to its own
  // tread. A fall of 5 makes nine steps, which reach 8.1 m along x.
  for (float down = 0; down < fall; down += kRiser)
    Block(b, head + Vec3(down / kRiser * kTread, -fall - 3, 0), {kTread, fall + 3 - down, 2.6f}, kLimestone);
}

// The ground works.

/// Between others, no more than its front is seen.
void SeaWall(MeshBuilder& b, float x, float width, bool isEnd) {
  const Vec3 middle(x, 0, (kQuayBack + kQuayEdge) / 2), plan(width, 0, kQuayEdge - kQuayBack);
  const auto wall = [&](float low, float high, Color stone, float footLight, float headLight) {
    // An end piece shows its flanks and needs walls all round.
    if (isEnd) return Walls(b, WithY(middle, low), WithY(plan, high - low), stone, footLight, headLight);
    Front(b, WithY(middle, low), WithY(plan, high - low), stone, footLight, headLight);
  };
  // The weed runs from 4.5...
  wall(kWaterline - 5, kWaterline + 1.2f, kWeed, 1, 0.9f);
  wall(kWaterline + 1.2f, 0, kLimestone, 0.68f, 1);
  Floor(b, middle, {plan.x, plan.z}, kPaving);
  // The kerb stands 0.25 above the paving and 0.3 out over the wall, which covers the seam between
  // the two.
  Block(b, {x, -0.45f, kQuayEdge - 0.3f}, {width, 0.7f, 1.2f}, kDressedStone);
}

void Bollard(MeshBuilder& b, Vec3 foot) {
  b.Place(foot).Paint(kIron).Lathe({{0.26f, 0}, {0.2f, 0.5f}, {0.4f, 0.68f}, {0, 0.85f}}, 5).Place(kZero);
}

void Quay(MeshBuilder& b, int design) {
  SeaWall(b, 0, kPieceWidth, false);
  // The timbers stand at -5, 5 and 15. With pieces 30 wide the next one follows at 25, so the
  // spacing of 10 carries on across the joint.
  for (const float x : {-10.0f, 0.0f, 10.0f}) {
    if (x != 0) Bollard(b, {x, 0, kQuayEdge - 1.6f});
    Block(b, {x + 5, kWaterline - 1, kQuayEdge + 0.2f}, {0.55f, 7, 0.5f}, kTimber);
  }
  Lamp(b, {-14, 0, kQuayEdge - 2});

  const Vec3 afloat(0, kWaterline, kQuayEdge);
  if (design == 0) {  // The market.
    for (int i = 0; i < 3; ++i) Stall(b, {float(i - 1) * 7.5f, 0, kPromenade + float(i % 2)}, Joinery(4 + i));
    Boat(b, afloat + Vec3(4, 0, 2.5f), 85, 1);
  } else if (design == 1) {  // The cargo berth.
    // The tip is 2 to the side and 7 ahead of the foot, at x 6 and z 59.5, which puts the load
    // over the boat moored below.
    Crane(b, {4, 0, kQuayEdge - 3.5f});
    Goods(b, {-6, 0, kQuayEdge - 5});
    Goods(b, {10, 0, kPromenade});
    Boat(b, afloat + Vec3(6, 0, 3), 265, 2);
  } else if (design == 2) {  // The water stairs.
    // The flight is 2.6 deep, so 1.3 beyond the edge sets its back against the wall.
    Stairs(b, {-8, 0, kQuayEdge + 1.3f}, 5);
    Palm(b, {-9, 0, kPromenade}, 11, 20);
    Palm(b, {8, 0, kPromenade + 2}, 13, 290);
    Boat(b, afloat + Vec3(5, 0, 3), 95, 4);
  } else if (design == 3) {  // The fishermen's pier.
    // The fall of 4.2 matches the pier's deck, which lies 2.3 above a waterline of -6.5.
    Stairs(b, {-7, 0, kQuayEdge + 1.3f}, 4.2f);
    Pier(b, afloat + Vec3(1, 2.3f, 0), 24, 4.5f);
    // The boats alternate between the pier's sides, 6 m apart along it.
    for (int i = 0; i < 3; ++i) Boat(b, afloat + Vec3(i % 2 ? -3.8f : 5.8f, 0, 8 + 6 * float(i)), 4 * float(i), i + 4);
    Goods(b, {8, 0, kQuayEdge - 5});
  } else {  // The shady walk.
    for (const float x : {-10.0f, 1.0f, 10.0f}) {
      Palm(b, {x, 0, kPromenade + 2}, 12 + x / 6, 23 * x);
      Shrub(b, {x, 0, kPromenade + 2}, 1.5f, kLeaves);
    }
  }
}

/// The left end (0) has a watchtower, the right (1) a harbour light.
void QuayEnd(MeshBuilder& b, int design) {
  constexpr float kWidth = 12, kRadius = 8.5f;
  // Mirrors the piece: whatever is multiplied by it lies left for design 0 and right for any
  // other.
  const float side = design == 0 ? -1 : 1;
  const Vec3 head(side * 7, 0, kQuayEdge);
  SeaWall(b, side * kWidth / 2, kWidth, true);
  Palm(b, {side * 8, 0, 20}, 13, side * 80);
  Palm(b, {side * 7, 0, 35}, 10, side * 50);

  // The setting stays off for the rest of the piece, so the palms, which come before it, aren't
  // affected.
  b.smooth = false;  // Courses of stone only lie level on flat faces.
  b.Place(head).Paint(kWeed).Lathe({{kRadius + 2, kWaterline - 5}, {kRadius + 1, kWaterline + 1.2f}}, 12);
  b.Paint(kLimestone).Lathe({{kRadius + 1, kWaterline + 1.2f}, {kRadius, 0.6f}, {kRadius, 0.6f}, {0, 0.6f}}, 12);
  // Eleven blocks from -120 to 120 degrees make a parapet towards the sea and leave the landward
  // side open as the way in.
  for (float yaw = -120; yaw <= 120; yaw += 24)
    Block(b.Place(head, {0, yaw, 0}), {0, 0.5f, kRadius - 0.8f}, {2.2f, 1.5f, 1}, kLimestone);

  const float height = design == 0 ? 9 : 14;
  // The placement is set anew because the loop leaves the builder turned by 120 degrees.
  b.Place(head).Paint(design == 0 ? kLimestone : kWhitewash).Lathe({{3.4f, 0}, {2.7f, height}}, 8);
  b.Paint(kDressedStone).Lathe({{2.7f, height - 0.8f}, {3.5f, height}, {3.5f, height + 0.6f}, {0, height + 0.6f}}, 8);
  b.Paint(design == 0 ? kWhitewash : kGlass).Lathe({{2, height + 0.6f}, {2, height + 3}}, 8);
  b.Paint(kTerracotta).Lathe({{3, height + 3}, {0, height + 5.4f}}, 8);
  // Halfway up, the tower's radius is 3.05, so 3.15 puts the window just in front of the wall.
  Arch(b, {0, height / 2, 3.15f}, {0.8f, 1.8f}, kGlass);
}

void Terrace(MeshBuilder& b, int design) {
  constexpr float kDrop = 22;
  const Vec3 middle(0, 0, (kTerraceBack + kTerraceEdge) / 2);
  // Three sides only: the back, towards -z, gets no wall.
  for (const Vec3& outward : {kForward, kRight, -kRight}) {
    const Vec3 plan(kPieceWidth, kDrop, kTerraceEdge - kTerraceBack);
    Front(b, WithY(middle, -kDrop), plan, kLimestone, 0.55f, 0.95f, outward);
  }
  Floor(b, middle, {kPieceWidth, kTerraceEdge - kTerraceBack}, kPaving);
  Block(b, {0, 0, kTerraceEdge - 0.3f}, {kPieceWidth, 1, 0.6f}, kWhitewash);
  Shrub(b, {float(design) * 8 - 9, 0.2f, kTerraceEdge}, 2.1f, design == 1 ? Finish(0xC9447E) : kLeaves);
  if (design == 0) Stairs(b, {-4, 0, kTerraceEdge + 1.3f}, 8);
  if (design == 1) Palm(b, {9, 0, kTerraceEdge - 2}, 12, 340);
  if (design == 2) Shrub(b, {-6, 0, kTerraceBack + 1}, 4.5f, Shade(kLeaves, 0.85f));
}

/// The landing of a base. It runs out from the top of the beach; the water is 5 below its deck at the root.
void Jetty(MeshBuilder& b, int design) {
  constexpr float kDeck = -2.4f, kSea = -5, kRamp = 22;
  const float length = design == 0 ? 58 : 44;
  // The awning's slope serves as a ramp. It starts at 0.2 and falls by 2.6 over 22 m, which brings
  // it exactly to the deck where the pier begins.
  Awning(b, kUp * 0.2f, {5, 0.2f - kDeck, kRamp}, kDeal);
  Pier(b, {0, kDeck, kRamp}, length, 5);
  Goods(b, {6, 0, -3});
  Lamp(b, {-2, kDeck, kRamp + length - 1});
  Boat(b, {4.8f, kSea, kRamp + length - 14}, 3, design);
  Boat(b, {-4.8f, kSea, kRamp + length - 8}, 176, design + 3);
  if (design != 0) return;
  // The side platform is 9 wide around x 7, so it starts at 2.5, the main pier's edge, and both
  // end at the same distance from shore.
  Pier(b, {7, kDeck, kRamp + length - 8}, 8, 9);
  Crane(b, {8, kDeck, kRamp + length - 3});
}

/// A staff as many metres tall as its number.
void Flagstaff(MeshBuilder& b, int height) {
  Block(b, kZero, {2.4f, 1.2f, 2.4f}, kLimestone);
  b.Paint(kCanvas).Tube(kZero, kUp * float(height), 0.3f, 0.14f, 5, false);
  b.Paint(kGilt).Sphere(kUp * float(height), Vec3(0.4f), 6);
}

/// The mark of a race, in the paint of its number, with a lantern for the night.
void RaceBuoy(MeshBuilder& b, int design) {
  const Color paint = Shade(Joinery(design), 1.5f);
  // The body starts 1 below its origin, so the lower rim stays under water at rest.
  b.Paint(paint).Lathe({{1.6f, -1}, {3, 0.6f}, {2.8f, 1.8f}, {2.2f, 2.8f}}, 10);
  b.Paint(kCanvas).Lathe({{2.2f, 2.8f}, {1.4f, 5}}, 10);
  b.Paint(paint).Lathe({{1.4f, 5}, {0.3f, 8}}, 10);
  b.Paint(kTimber).Tube(kUp * 8.0f, kUp * 19.0f, 0.3f, 0.2f, 5, false);
  Block(b, kUp * 19.0f, Vec3(1.2f), kGlass);
  // The pennant is built twice with opposite directions, so that it shows from both sides.
  for (const float side : {-1.0f, 1.0f})
    Face(b.Paint(paint), {{0, 18.5f, 0}, {0, 13, 0}, {7, 15.5f, 4}}, kForward * side);
}

/// A mark on the border of a match. There are a hundred of them, so it is plain.
void BorderBuoy(MeshBuilder& b, int) {
  // The few sides, 6 for the body and 4 for the pole, keep the cost of the many copies low.
  constexpr Color kYellow = Finish(0xF2C230);
  b.Paint(kYellow).Lathe({{1.4f, -1}, {2.2f, 0.6f}, {1.6f, 2.4f}}, 6);
  b.Paint(kIron).Lathe({{1.6f, 2.4f}, {1.1f, 4.2f}}, 6);
  b.Paint(kYellow).Lathe({{1.1f, 4.2f}, {0.25f, 7.5f}}, 6);
  b.Paint(kTimber).Tube(kUp * 7.5f, kUp * 13.0f, 0.25f, 0.2f, 4, false);
  for (const float side : {-1.0f, 1.0f})
    Face(b.Paint(kYellow), {{0, 12.8f, 0}, {0, 9, 0}, {5, 11, 1.5f}}, kForward * side);
}

// The number that Designs hands on means something different to each builder: a choice of scene
// for the quays, a paint for the race buoys, a height for the flagstaffs, and nothing for the
// border buoys.
const Designs borderBuoys("border_buoy", BorderBuoy);
const Designs raceBuoys("race_buoy", RaceBuoy);
const Designs quays("quay", Quay);
const Designs quayEnds("quay_end", QuayEnd);
const Designs terraces("terrace", Terrace);
const Designs jetties("jetty", Jetty);
const Designs flagstaffs("flagstaff", Flagstaff);

}  // namespace
