// What the player can build in a base. Each faces +z, towards the sea, on a plot 28 metres square.
#include "models/land/Masonry.h"
#include "state/bases/eBuilding.h"

using namespace Masonry;

namespace {

constexpr float kFooting = 3;
constexpr float kStorey = 3.8f;
constexpr float kBay = 3.4f;
constexpr Color kSlate = Finish(0x5E6E7A, Surface::tiles);
constexpr Color kBrick = Finish(0xA85A3E, Surface::stone);
constexpr Color kCanvas = Finish(0xFBF3DC);
constexpr Color kFreshWood = Finish(0xDDB57A);
constexpr Color kCask = Finish(0x94622F);
constexpr Color kCopper = Finish(0xD0773A);
constexpr Color kRed = Finish(0xB8352A);
constexpr Color kGreen = Finish(0x2E7D64);
constexpr Color kBlue = Finish(0x2F5F8F);
constexpr Color kSoil = Finish(0x7A5834);

// Parts.

void Yard(MeshBuilder& b, Color ground = kLimestone) {
  // The top lies 0.15 above y = 0 and the rest goes 3 metres down, so that the yard still meets
  // ground that falls away beneath it.
  Block(b, {0, -kFooting, 0}, {27, kFooting + 0.15f, 26}, ground);
}

/// Walls with windows all round and a door in front. Returns the middle of the eaves.
Vec3 Storeys(MeshBuilder& b, Vec3 foot, Vec2 plan, int storeys, Color wash, Color shutters) {
  const float height = kStorey * float(storeys) + 0.6f;
  Walls(b, foot, {plan.x, height, plan.y}, wash);
  // Each wall is built as if it were the front, and turned into place by quarter turns. Odd walls
  // swap width and depth: for a plan of 18 by 12, wall 0 has 5 bays at z = 6, and wall 1 has 3
  // bays 9 metres from the middle.
  for (int wall = 0; wall < 4; ++wall) {
    const Vec2 span = wall % 2 == 0 ? plan : Vec2(plan.y, plan.x);
    const int bays = std::max(int(span.x / kBay), 1);
    b.Place(foot, {0, 90.0f * float(wall), 0});
    for (int storey = 0; storey < storeys; ++storey) {
      for (int bay = 0; bay < bays; ++bay) {
        // The bays are centred on the wall: three stand at -3.4, 0 and 3.4. What is left over at
        // the ends stays bare.
        const Vec3 at(kBay * (float(bay) - float(bays - 1) / 2), kStorey * float(storey), span.y / 2);
        // With an even number of bays the door is right of the middle: of four, it takes the
        // third, at x = 1.7.
        if (wall == 0 && storey == 0 && bay == bays / 2) {
          Door(b, at, shutters, true);
        } else {
          Window(b, at + kUp * 1.5f, shutters);
        }
      }
    }
  }
  // Place replaces the last placement and doesn't add to it. So the roof that follows must find
  // the builder unplaced, and a house can't be put inside a placement of the caller's.
  b.Place(kZero);
  return foot + kUp * height;
}

/// The same under a hipped roof. Returns the middle of the ridge.
Vec3 House(MeshBuilder& b, Vec3 foot, Vec2 plan, int storeys, Color wash, Color shutters, Color roof = kTerracotta) {
  const Vec3 eaves = Storeys(b, foot, plan, storeys, wash, shutters);
  // The shorter side sets the rise, so a long house gets no higher a roof: 24 by 13 rises 4.42.
  // Callers put chimneys and turrets on the point returned, so they move with the pitch.
  const float rise = 0.34f * std::min(plan.x, plan.y);
  HipRoof(b, eaves, {plan.x, rise, plan.y}, roof);
  return eaves + kUp * rise;
}

void Post(MeshBuilder& b, Vec3 foot, float height, Color paint = kTimber, float side = 0.4f) {
  Block(b, foot, {side, height, side}, paint);
}

/// A roof on posts.
void Shed(MeshBuilder& b, Vec3 foot, Vec3 size, Color roof) {
  for (const float x : {-0.45f, 0.45f}) {
    for (const float z : {-0.45f, 0.0f, 0.45f}) Post(b, foot + Vec3(x * size.x, 0, z * size.z), size.y);
  }
  // The height in `size` is that of the posts, so it is swapped for the rise of the roof, which
  // goes by the width: 11 metres wide gives 3.3.
  GableRoof(b, foot + kUp * size.y, WithY(size, 0.3f * size.x), roof, kDeal);
}

/// They lie with their lids to the front.
void Casks(MeshBuilder& b, Vec3 foot, int bottomRow) {
  constexpr float kLength = 2;
  // Every row has one cask fewer and starts half a cask further along, so each lies in the hollow
  // between two below. A bottom row of 4 makes 10 in all. `foot` is under the first cask, and the
  // pile grows towards +x.
  for (int row = 0; row < bottomRow; ++row) {
    for (int i = 0; i < bottomRow - row; ++i) {
      // A cask is made upright, so it is tipped over to lie along z, and starts half its length
      // back to have its middle over `foot`.
      b.Place(foot + Vec3(1.7f * float(i) + 0.85f * float(row), 0.85f + 1.4f * float(row), 0), {90, 0, 0});
      Cask(b, -kUp * (kLength / 2), kLength);
    }
  }
  b.Place(kZero);
}

void Crates(MeshBuilder& b, Vec3 foot) {
  PackingCase(b, foot, 2);
  PackingCase(b, foot + Vec3(2.2f, 0, 0.4f), 1.7f);
  // Stands on the first case, which is 2 metres high.
  PackingCase(b, foot + Vec3(0.7f, 2, 0.1f), 1.5f);
}

void Logs(MeshBuilder& b, Vec3 foot, float length) {
  // Nine logs, in rows of four, three and two. Their sawn ends are at the z of `foot`, and they
  // run back from there.
  for (int row = 0; row < 3; ++row) {
    for (int i = 0; i < 4 - row; ++i) {
      const Vec3 end = foot + Vec3(1.2f * float(i) + 0.6f * float(row), 0.7f + float(row), 0);
      b.Paint(kTimber).Tube(end - kForward * length, end, 0.6f, 0.6f, 6, false);
      b.Paint(kFreshWood).Tube(end - kForward * 0.1f, end, 0.58f, 0.58f, 6);
    }
  }
}

void Banner(MeshBuilder& b, Vec3 foot, float height, Color cloth) {
  Post(b, foot, height, kCanvas, 0.2f);
  // The cloth reaches from 0.1 to 3.3 along x, so it starts at the face of the pole, which is 0.2
  // thick.
  b.Paint(cloth).Box(foot + Vec3(1.7f, height - 1.1f, 0), {3.2f, 1.9f, 0.08f});
}

void StripedAwning(MeshBuilder& b, Vec3 head, int stripes, Color paint) {
  constexpr float kStripe = 1.1f, kReach = 4, kFall = 1.1f;
  // From the middle to the middle of the last stripe, not to its edge: 6.6 for 13 stripes. An odd
  // number has the paint at both ends.
  const float half = kStripe * float(stripes - 1) / 2;
  for (int i = 0; i < stripes; ++i) {
    Awning(b, head + kRight * (kStripe * float(i) - half), {kStripe, kFall, kReach}, i % 2 == 0 ? paint : kCanvas);
  }
  // The posts stand on y = 0 whatever the height of `head`, and end where the awning does: a head
  // at 4.3 gives posts of 3.2.
  for (const float x : {-half, half}) Post(b, {head.x + x, 0, head.z + kReach - 0.2f}, head.y - kFall, kTimber, 0.25f);
}

/// A railed gallery on posts along a front wall; `foot` is under the middle of its back edge.
void Gallery(MeshBuilder& b, Vec3 foot, float width, Color paint) {
  constexpr float kDepth = 2.6f;
  // The top of the deck is level with the upper floor, one storey above `foot`.
  Block(b, foot + Vec3(0, kStorey - 0.3f, kDepth / 2), {width, 0.3f, kDepth}, paint);
  Block(b, foot + Vec3(0, kStorey + 0.9f, kDepth), {width, 0.2f, 0.2f}, paint);
  // Both callers give a width of 17, which puts the posts 3.4 apart, as far as the bays. They so
  // stand between the windows of a house with an odd number of bays. At 6.9 metres they end just
  // under the slope of the awning.
  for (int i = 0; i <= 5; ++i)
    Post(b, foot + Vec3(width * (float(i) / 5 - 0.5f), 0, kDepth), 2 * kStorey - 0.7f, paint, 0.3f);
  Awning(b, foot + kUp * (2 * kStorey + 0.2f), {width + 0.6f, 1, kDepth + 0.5f}, kTerracotta);
}

void Portico(MeshBuilder& b, Vec3 foot, float height, Color roof) {
  Block(b, foot + kForward * 2.2f, {11.5f, 0.6f, 5.4f}, kDressedStone);
  for (const float x : {-4.2f, -1.6f, 1.6f, 4.2f}) {
    b.Paint(kWhitewash).Tube(foot + Vec3(x, 0, 3.4f), foot + Vec3(x, height, 3.4f), 0.55f, 0.45f, 7, false);
  }
  // The roof is centred on `foot`, so its back half runs into the house, and its front half covers
  // the columns at 3.4.
  GableRoof(b, foot + Vec3(0, height, 0), {10, 2.6f, 8}, roof, kDressedStone);
}

void Chimney(MeshBuilder& b, Vec3 foot, float height) {
  Block(b, foot, {2.2f, height, 2.2f}, kBrick);
  Block(b, foot + kUp * height, {2.7f, 0.6f, 2.7f}, kShadow);
}

void Derrick(MeshBuilder& b, Vec3 foot, float height, Vec3 reach) {
  // `reach` goes sideways from the head of the mast, so the tip is as high as the mast itself.
  const Vec3 tip = foot + reach + kUp * height;
  Post(b, foot, height, kTimber, 0.6f);
  b.Paint(kTimber).Beam(foot + kUp * (0.4f * height), tip, Vec2(0.45f));
  b.Paint(kIron).Beam(foot + kUp * height, tip, Vec2(0.12f)).Beam(tip, tip - kUp * 4.0f, Vec2(0.12f));
  // The rope is 4 metres long and the case 1.4 high, so its lid is just where the rope ends.
  PackingCase(b, tip - kUp * 5.4f, 1.4f);
}

// The buildings.

void Warehouse(MeshBuilder& b) {
  Yard(b);
  for (const float x : {-6.0f, 6.0f}) {
    Walls(b, {x, 0, -3}, {12, 8, 18}, x < 0 ? kWhitewash : Wash(2));
    GableRoof(b, {x, 8, -3}, {11.4f, 4.6f, 18}, kTerracotta, kDeal);
    Arch(b, {x, 0, 6.1f}, {5.6f, 5.6f}, kLimestone);
    // Each layer is a little ahead of the one behind it, with the wall at z = 6, the surround at
    // 6.1 and the gate at 6.2. In one plane they would flicker through each other.
    Arch(b, {x, 0, 6.2f}, {4.4f, 5}, Shade(kDeal, 0.55f));
    Panel(b, {x, 8.2f, 6.2f}, {1.8f, 2}, kShadow);
    b.Paint(kTimber).Beam({x, 10.8f, 6}, {x, 10.8f, 8.6f}, Vec2(0.4f));
    for (const float side : {-4.2f, 4.2f}) Window(b, {x + side, 4.6f, 6}, kGreen);
  }
  Crates(b, {-11, 0, 10});
  Crates(b, {-1, 0, 9});
  Casks(b, {7.5f, 0, 11}, 3);
}

/// A hull in frame on the stocks, planked to the turn of the bilge.
void HullOnStocks(MeshBuilder& b, Vec3 keel) {
  constexpr int kFrames = 11;
  constexpr float kLength = 21;
  // A point of the hull: `along` runs from 0 to 1 over its length, and `around` from -1 at one
  // rail through 0 at the keel to 1 at the other. Ribs, planks and props all come from it, so they
  // stay together when the shape changes. The half width is 3.8 amidships and about 1 at the ends,
  // while the rail rises from 5 to 6.6.
  const auto point = [keel](float along, float around) {
    const float beam = 3.8f * std::sqrt(1 - 0.93f * Square(2 * along - 1)), angle = around * kPi / 2;
    const float depth = 5 + 1.6f * Square(2 * along - 1);
    return keel + Vec3(beam * std::sin(angle), depth * (1 - std::cos(angle)), kLength * (along - 0.5f));
  };
  for (int frame = 0; frame < kFrames; ++frame) {
    std::vector<Vec3> rib;
    for (int i = -4; i <= 4; ++i) rib.push_back(point(float(frame) / (kFrames - 1), float(i) / 4));
    b.Paint(kFreshWood).Tube(rib, 0.24f, 0.24f, 4);
  }
  // The same planks twice, up to 0.62 of the way to the rails. The sign turns the order of the
  // corners round, so one layer is seen from outside and the other from within the open frame.
  for (const float facing : {-0.62f, 0.62f}) {
    b.Paint(kCask).Grid(8, 6, [&](float u, float v) { return point(u, facing * (2 * v - 1)); });
  }
  b.Paint(kTimber).Beam(point(0, 0), point(1, 0), Vec2(0.6f));
  b.Beam(point(1, 0), point(1, 0) + Vec3(0, 7.6f, 2.4f), Vec2(0.6f))
      .Beam(point(0, 0), point(0, 0) + kUp * 7.0f, Vec2(0.6f));
  for (const float along : {0.25f, 0.5f, 0.75f}) {
    // The props go down to y = 0 of the current placement, so the keel has to be given some height
    // above that.
    for (const float side : {-0.7f, 0.7f})
      b.Beam(point(along, side), WithY(point(along, side), 0) + kRight * (2 * side), Vec2(0.3f));
  }
}

void Shipyard(MeshBuilder& b) {
  Yard(b);
  // The slip is longer than the yard: it ends at z = 19, six metres beyond the yard's front edge,
  // towards the sea.
  Block(b, {-5, -kFooting, 3}, {11, kFooting + 0.6f, 32}, kDeal);
  HullOnStocks(b, {-5, 1, 2});
  House(b, {7.5f, 0, -6}, {10.5f, 11}, 2, kWhitewash, kBlue);
  Derrick(b, {3.5f, 0, 6}, 14, {-6, 0, 0});
  Logs(b, {8, 0, 12}, 9);
}

void Lumbermill(MeshBuilder& b) {
  Yard(b, kSoil);
  House(b, {-7.5f, 0, -5}, {10.5f, 12}, 1, kDeal, kGreen, kThatch);
  Shed(b, {5.5f, 0, -3}, {11, 5.5f, 16}, kThatch);
  Block(b, {5.5f, 0, 0}, {2.4f, 1.4f, 18}, kDeal);
  b.Paint(kTimber).Tube({5.5f, 2.1f, -4}, {5.5f, 2.1f, 6}, 0.8f, 0.8f, 6);
  // A tube a tenth of a metre long and 1.7 in radius makes the disc of the saw, set across the end
  // of the log.
  b.Paint(Finish(0xB9C0C6)).Tube({5.45f, 1.8f, 7}, {5.55f, 1.8f, 7}, 1.7f, 1.7f, 12);
  Logs(b, {-11.5f, 0, 12}, 8);
  Logs(b, {-5, 0, 11.5f}, 7);
  Block(b, {10.5f, 0, 9.5f}, {3, 1.8f, 6}, Finish(0xDDB57A, Surface::planks));
}

void Windmill(MeshBuilder& b, Vec3 foot) {
  b.Place(foot).Paint(kWhitewash).Lathe({{3.6f, 0}, {2.5f, 12}}, 10);
  b.Paint(kThatch).Lathe({{3, 11.8f}, {1.9f, 14}, {0, 15.2f}}, 10);
  Door(b, {0, 0, 3.5f}, kTimber, true);
  // Four sails a quarter turn apart, begun at 20 degrees so that they don't stand as an upright
  // cross. Each placement replaces that of the tower, so `foot` is added again. They turn in a
  // plane 3.7 ahead of the axis, clear of the thatch, whose radius is 3.
  for (const float roll : {20.0f, 110.0f, 200.0f, 290.0f}) {
    b.Place(foot + Vec3(0, 12.2f, 3.7f), {0, 0, roll});
    b.Paint(kTimber).Box({0, 4, 0}, {0.3f, 8, 0.3f}).Paint(kCanvas).Box({1, 4.9f, 0}, {1.8f, 6, 0.1f});
  }
  b.Place(kZero);
}

void Farm(MeshBuilder& b) {
  Yard(b, kSoil);
  House(b, {-6.5f, 0, -8}, {11, 8}, 1, kWhitewash, kRed, kThatch);
  Windmill(b, {7.5f, 0, -8});
  for (int row = 0; row < 5; ++row) {
    const float z = 2.6f * float(row) + 0.6f;
    Block(b, {0, 0, z}, {24, 0.9f, 1.3f}, Finish(0x4E8A36));
    for (int boll = 0; boll < 11; ++boll) {
      // Odd rows are shifted by a metre, so the bolls don't line up from row to row.
      b.Paint(kCanvas).Sphere({2.1f * float(boll) - 11 + float(row % 2), 1.1f, z}, Vec3(0.5f), 4);
    }
  }
}

void Sailmaker(MeshBuilder& b) {
  Yard(b);
  House(b, {0, 0, -6.5f}, {24, 10}, 2, Wash(1), kBlue, kSlate);
  for (const float x : {-12.0f, -4.0f, 4.0f, 12.0f}) Post(b, {x, 0, 9}, 7.5f);
  b.Paint(kTimber).Beam({-12, 7.2f, 9}, {12, 7.2f, 9}, Vec2(0.25f));
  for (const float x : {-8.0f, 8.0f}) {
    // The cloth is made twice, the second time mirrored in u, so that it has a face to both sides.
    // It narrows from 7.4 at the foot to 5.8 under the beam, and bellies most at the foot, where
    // it hangs free.
    for (const float facing : {-1.0f, 1.0f}) {
      b.Paint(x < 0 ? kCanvas : Finish(0xC8764A)).Grid(4, 4, [x, facing](float u, float v) {
        const float belly = 1.5f * std::sin(u * kPi) * (1 - Square(v));
        return Vec3(x + facing * (u - 0.5f) * (7.4f - 1.6f * v), 1.4f + 5.7f * v, 9 + belly);
      });
    }
  }
  Crates(b, {-1, 0, 6});
}

void Rummaker(MeshBuilder& b) {
  Yard(b);
  House(b, {-4.5f, 0, -5}, {15, 12}, 2, Wash(3), kTimber);
  Chimney(b, {5.5f, 0, -9}, 17);
  for (const float z : {-2.5f, 5.0f}) {
    Block(b, {8.5f, 0, z}, {5.6f, 1.6f, 5.6f}, kBrick);
    b.Place({8.5f, 1.6f, z}).Paint(kCopper).Lathe({{2.1f, 0}, {2.6f, 1.4f}, {2, 3}, {0.7f, 4}, {0.9f, 5}, {0, 6}}, 9);
    // Still in the placement of the pot, 1.6 above the yard, so the pipe's last point at -1.6 is
    // on y = 0. The placement is then undone, since the next brick base is given in the yard's own
    // measure.
    b.Tube({{0, 5.4f, 0}, {-2, 5.8f, 0}, {-4.5f, 3, 0}, {-4.5f, -1.6f, 0}}, 0.35f, 0.2f, 5).Place(kZero);
  }
  Casks(b, {-11.5f, 0, 9}, 4);
  Casks(b, {-2.5f, 0, 10.5f}, 2);
}

void Tavern(MeshBuilder& b) {
  Yard(b);
  const Vec3 ridge = House(b, {-2, 0, -5}, {18, 12}, 2, Finish(0xF2CE82, Surface::plaster), kGreen);
  // Starts 3 metres below the ridge, so that its foot is hidden in the roof, and stands 1.5 above
  // it without the cap.
  Chimney(b, ridge + Vec3(-4, -3, 0), 4.5f);
  House(b, {9.8f, 0, -6}, {6, 9}, 1, kWhitewash, kGreen);
  Gallery(b, {-2, 0, 1}, 17, kTimber);
  for (const float x : {-8.0f, -2.0f, 4.0f}) {
    b.Paint(kDeal).Tube({x, 0, 9}, {x, 1.2f, 9}, 0.7f, 1.4f, 7);
    Post(b, {x, 0, 9}, 3.6f, kTimber, 0.15f);
    // A radius that shrinks to 0 makes the tube a cone, for a parasol.
    b.Paint(kCanvas).Tube({x, 3.2f, 9}, {x, 4.3f, 9}, 2.5f, 0, 7);
  }
  Casks(b, {9, 0, 2}, 2);
  Post(b, {11.5f, 0, 11}, 7);
  b.Paint(kTimber)
      .Beam({11.5f, 6.7f, 11}, {8.4f, 6.7f, 11}, Vec2(0.25f))
      .Paint(kGilt)
      .Box({9.7f, 5.5f, 11}, {2.2f, 1.8f, 0.2f});
}

void Shop(MeshBuilder& b) {
  Yard(b);
  House(b, {-4, 0, -5}, {14, 11}, 2, kWhitewash, kRed);
  House(b, {7.5f, 0, -5.5f}, {9, 9}, 1, Wash(2), kBlue);
  // Both awnings start at the front wall of their house: the first house is 11 deep about z = -5,
  // so its wall is at 0.5. Move a house, and its awning must move too.
  StripedAwning(b, {-4, 4.3f, 0.5f}, 13, kRed);
  StripedAwning(b, {7.5f, 4, -1}, 7, kBlue);
  for (int i = 0; i < 4; ++i) {
    const float x = 3.9f * float(i) - 10;
    Block(b, {x, 0, 8.5f}, {3, 1.1f, 2}, kDeal);
    Pile(b, i % 2 ? Wares::limes : Wares::oranges, {x, 1.1f, 7.6f}, {2.8f, 0.8f, 1.8f});
  }
  Crates(b, {8, 0, 9});
}

void Church(MeshBuilder& b) {
  Yard(b);
  // Only the walls are wanted here, as the nave gets a gable instead of the hipped roof that House
  // would add.
  const Vec3 eaves = Storeys(b, {2.5f, 0, -2}, {11, 20}, 2, kWhitewash, kTimber);
  GableRoof(b, eaves, {11, 4.6f, 20}, kTerracotta, kWhitewash);
  Arch(b, {2.5f, 8.4f, 8.2f}, {1.8f, 2.4f}, kGlass);

  // The tower is 5.6 wide, so its side meets that of the nave at x = -3.
  const Vec3 tower(-5.8f, 0, 5);
  Walls(b, tower, {5.6f, 19, 5.6f}, kWhitewash);
  for (const float level : {8.0f, 13.5f, 18.6f}) Block(b, tower + kUp * level, {6.2f, 0.5f, 6.2f}, kDressedStone);
  for (const float yaw : {0.0f, 90.0f, 180.0f, 270.0f}) {
    // The placement is set within the first call and still holds for the second, so both arches go
    // on the same face of the tower. They lie 0.1 and 0.2 ahead of the wall, the gilt one in
    // front.
    Arch(b.Place(tower, {0, yaw, 0}), {0, 14.5f, 2.9f}, {2.4f, 3.6f}, kShadow);
    Arch(b, {0, 15.5f, 3}, {1.2f, 1.4f}, kGilt);
  }
  // The placement is undone before the roof is drawn, because an argument is evaluated before the
  // call.
  HipRoof(b.Place(kZero), tower + kUp * 19.0f, {5.4f, 5.5f, 5.4f}, kTerracotta);
  b.Paint(kGilt).Box(tower + kUp * 25.5f, {0.3f, 3, 0.3f}).Box(tower + kUp * 26.1f, {1.6f, 0.3f, 0.3f});
  Shrub(b, {-8, 0, -6}, 2.6f, Finish(0x447A30));
}

void Brothel(MeshBuilder& b) {
  Yard(b);
  House(b, {0, 0, -4}, {18, 12}, 3, Finish(0xF0A9A0, Surface::plaster), Finish(0x7A1F3A));
  Gallery(b, {0, 0, 2}, 17, kCanvas);
  // The lanterns' tops are at 3.5, which is the underside of the gallery's deck. None hangs at x =
  // 0, before the door.
  for (const float x : {-6.8f, -3.4f, 3.4f, 6.8f}) b.Paint(kRed).Sphere({x, 2.8f, 4.7f}, {0.55f, 0.7f, 0.55f}, 6);
  for (const float x : {-9.0f, 9.0f}) Shrub(b, {x, 0, 9.5f}, 2.2f, Finish(0xD0407A));
  Floor(b, {0, 0.25f, 8}, {3, 10}, kRed);
}

void Casino(MeshBuilder& b) {
  Yard(b);
  const Vec3 ridge =
      House(b, {0, 0, -4}, {24, 13}, 2, Finish(0xFFE9B8, Surface::plaster), kRed, Finish(0xA83A32, Surface::tiles));
  Portico(b, {0, 0, 2.5f}, 7.6f, Finish(0xA83A32, Surface::tiles));
  // The drum starts 3 metres below the ridge, so that no gap shows where the roof slopes away from
  // it.
  b.Place(ridge).Paint(kWhitewash).Lathe({{3.6f, -3}, {3.6f, 1.6f}}, 10);
  b.Paint(kGilt).Lathe({{4, 1.5f}, {3.6f, 3.3f}, {2, 5}, {0.3f, 5.8f}, {0, 8}}, 10).Place(kZero);
  for (const float x : {-11.0f, 9.0f}) Banner(b, {x, 0, 10}, 9, kRed);
}

void Forge(MeshBuilder& b) {
  Yard(b, Shade(kLimestone, 0.7f));
  House(b, {-6, 0, -5}, {12, 12}, 1, kLimestone, kIron, kSlate);
  Shed(b, {6, 0, -4}, {10, 4.6f, 13}, kSlate);
  Chimney(b, {6, 0, -5}, 15);
  Chimney(b, {-8, 0, -7}, 12);
  Block(b, {6, 0, 0}, {4.6f, 3, 5}, kBrick);
  Arch(b, {6, 0.6f, 2.6f}, {2.6f, 2}, Finish(0xFF8A1E));
  Post(b, {6, 0, 7}, 1, kTimber, 1.2f);
  b.Paint(kIron).Box({6, 1.35f, 7}, {2.2f, 0.7f, 0.8f});
  // Two heaps of three balls with a fourth on top. They and the barrels after them set no paint of
  // their own, and keep the iron of the anvil.
  for (const float x : {-10.0f, -6.0f}) {
    for (const Vec3& ball : {Vec3(-0.7f, 0.8f, 0.4f), Vec3(0.7f, 0.8f, 0.4f), Vec3(0, 0.8f, -0.8f), Vec3(0, 1.9f, 0)}) {
      b.Sphere(ball + Vec3(x, 0, 9), Vec3(0.72f), 5);
    }
  }
  for (const float x : {-2.0f, 0.0f}) b.Tube({x, 0.9f, 5}, {x, 0.8f, 11}, 0.7f, 0.45f, 6);
}

void MerchantGuild(MeshBuilder& b) {
  constexpr Color kVerdigris = Finish(0x4F9A88, Surface::tiles);
  Yard(b);
  const Vec3 ridge = House(b, {0, 0, -4}, {24, 13}, 3, kDressedStone, kGreen, kVerdigris);
  Portico(b, {0, 0, 2.5f}, 7.6f, kVerdigris);
  // The turret goes from 2 metres below the ridge to 4 above, where its roof starts. The clock is
  // on its front face, 2 metres ahead of the ridge's middle.
  Walls(b, ridge - kUp * 2.0f, {4, 6, 4}, kWhitewash);
  b.Paint(kGilt).Tube(ridge + Vec3(0, 2.1f, 2), ridge + Vec3(0, 2.1f, 2.15f), 1.2f, 1.2f, 10);
  HipRoof(b, ridge + kUp * 4.0f, {4, 3.4f, 4}, kVerdigris);
  // The peak of the turret is 7.4 above the ridge, so the pole starts a little inside it.
  Banner(b, ridge + kUp * 7.0f, 4.5f, kGreen);
  Crates(b, {-11, 0, 9});
  Casks(b, {8.5f, 0, 9}, 2);
}

void ConstructionOffice(MeshBuilder& b) {
  Yard(b);
  const Vec3 ridge = House(b, {-3, 0, -6}, {18, 11}, 2, kBrick, kCanvas, kSlate);
  Walls(b, ridge - kUp * 1.5f, {6, 3, 3}, kGlass);
  HipRoof(b, ridge + kUp * 1.5f, {6, 1.2f, 3}, kSlate);
  Derrick(b, {10, 0, -2}, 13, {0, 0, 7});
  // The shipyard's hull again as a model, at 0.45 of its size and with its keel along x. This
  // works because HullOnStocks never places the builder itself, which would lose the scale. The
  // keel is given as kUp to leave room for the props.
  HullOnStocks(b.Place({-5, 0.3f, 7}, {0, 90, 0}, Vec3(0.45f)), kUp);
  b.Place({5, 1.8f, 9}, {-50, 0, 0}).Paint(kBlue).Box(kZero, {4, 0.15f, 2.8f}).Place(kZero);
  for (const float x : {3.4f, 6.6f}) Post(b, {x, 0, 9}, 1.8f, kTimber, 0.25f);
}

/// By eBuilding. The fort and the lighthouse grow with their level, and are modelled with the other fortifications.
constexpr std::array<void (*)(MeshBuilder&), kBuildingKinds> kPlans{
    Warehouse, Shipyard, Lumbermill, Farm,  Sailmaker, Rummaker, Tavern,        Shop,
    Church,    Brothel,  Casino,     Forge, nullptr,   nullptr,  MerchantGuild, ConstructionOffice};

/// "base_building Tavern"
const MeshGenerator building("base_building", [](std::string_view name) -> std::shared_ptr<Mesh> {
  const eBuilding kind = ParseEnum<eBuilding>(name).value_or(eBuilding::num);
  // An unknown name becomes `num`, which must be caught before it is used as an index. Kinds
  // without a plan here give no mesh either.
  if (kind == eBuilding::num || !kPlans[size_t(kind)]) return nullptr;
  MeshBuilder b;
  kPlans[size_t(kind)](b);
  return Complete(b);
});

const MeshGenerator stakes("staked_plot", [] {
  MeshBuilder b;
  for (const float yaw : {0.0f, 90.0f, 180.0f, 270.0f}) {
    b.Place(kZero, {0, yaw, 0});
    // Only three stakes a side, as the fourth would stand at x = 12, where the next side has its
    // first. That makes twelve, and none twice.
    for (const float x : {-12.0f, -4.0f, 4.0f}) Post(b, {x, 0, 12}, 2, kFreshWood);
    b.Paint(kCanvas).Beam({-12, 1.5f, 12}, {12, 1.5f, 12}, Vec2(0.15f));
  }
  return Complete(b);
});

}  // namespace
