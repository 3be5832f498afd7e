// The treasure island's ground, and the landmarks that its clues name. A landmark fills a cell five metres across.
#include "engine/core/Random.h"
#include "models/land/Masonry.h"

namespace {

using namespace Masonry;

// Meshes of an island are put together here from numbers alone. GroundHeight is the common base:
// the ground mesh samples it, the plants take their foot from it, and the test of sight walks a
// line over it. A landmark is chosen by number and built around its own origin, without regard to
// that ground. Thicket gathers its plants in one builder, fed by one random stream, so the order
// of its draws decides what the island looks like. The objects at the end tie the builders to
// names.
constexpr Color kBoulder = Hex(0xB5A88F);
constexpr Color kCactus = Hex(0xA8B498);
constexpr Color kFern = Hex(0x6AA23E);
constexpr Color kBush = Hex(0x5F9A3C);
constexpr Color kDuneGrass = Hex(0x9DAF60);
constexpr Color kDriftwood = Hex(0x9A8A78);
constexpr Color kCanvas = Finish(0xF1E7CC);
constexpr Color kRibbon = Finish(0xC23A26);

void Stones(MeshBuilder& b) {
  // Seven steps of 51 degrees come to 357, so the lowest ring closes almost evenly. Three stones
  // rest on it and one on top, and the shade falls from 1.1 to 0.8 round the ring so that
  // neighbours stand apart.
  for (int i = 0; i < 7; ++i) {
    const Color stone = Shade(kBoulder, 1.1f - 0.05f * float(i));
    Boulder(b, Around(float(i) * 51, 1.2f, 0.2f), {0.7f, 0.55f, 0.62f}, stone);
  }
  for (int i = 0; i < 3; ++i) Boulder(b, Around(float(i) * 120, 0.52f, 0.8f), {0.62f, 0.48f, 0.57f}, kBoulder);
  Boulder(b, {0, 1.35f, 0}, {0.52f, 0.45f, 0.47f}, Shade(kBoulder, 1.1f));
}

void Rock(MeshBuilder& b) {
  Boulder(b, {0, 0.9f, 0}, {2, 2.7f, 1.7f}, kBoulder);
  Boulder(b, {1.5f, 0.3f, 0.8f}, {1.25f, 1.3f, 1.1f}, Shade(kBoulder, 0.9f));
}

/// Young trees, so that the player can see over them and count the trunks.
void Palms(MeshBuilder& b, int count) {
  // The palms are asked for at full size and shrunk by the placement, which also scales the
  // distances: 12 becomes about 5 m, and the circle of 1.6 about 0.67 m.
  constexpr float kShrink = 0.42f, kFullHeight = 12;
  b.Place(kZero, kZero, Vec3(kShrink));
  for (int i = 0; i < count; ++i) {
    const float heading = 360.0f * float(i) / float(count);
    // A lone palm stands in the middle. Several share a circle, each 1.6 shorter than the one
    // before: 12, 10.4 and 8.8 ahead of the shrinking.
    Palm(b, Around(heading, count > 1 ? 1.6f : 0), kFullHeight - 1.6f * float(i), heading);
  }
}

void Ferns(MeshBuilder& b) {
  Fern(b, kZero, 2.3f, kFern);
  Fern(b, {0.9f, 0, -0.8f}, 1.5f, Shade(kFern, 0.9f));
}

void Cacti(MeshBuilder& b) {
  Cactus(b, {{0, -0.4f, 0}, {0, 3.6f, 0}}, 0.45f, kCactus);
  // Both arms start on the trunk's axis, so their open ends are hidden inside it.
  Cactus(b, {{0, 1.3f, 0}, {0.8f, 1.35f, 0}, {1.15f, 1.8f, 0}, {1.15f, 2.7f, 0}}, 0.3f, kCactus);
  Cactus(b, {{0, 1.8f, 0}, {-0.6f, 1.85f, 0.5f}, {-0.85f, 2.25f, 0.7f}, {-0.85f, 3, 0.7f}}, 0.28f, kCactus);
}

void Mast(MeshBuilder& b) {
  // The lean of 9 degrees stays in force for the sail below, which therefore needs no tilt of its
  // own.
  b.Place(kZero, {0, 0, 9})
      .Paint(kTimber)
      .Tube(kZero, {0, 6, 0}, 0.24f, 0.14f)
      .Tube({-1.9f, 4.7f, 0.2f}, {1.9f, 5, 0.2f}, 0.1f, 0.1f);
  b.Paint(kCanvas);
  // The same sheet is laid twice with u running in opposite directions, so that one copy faces
  // each way.
  for (const float facing : {-1.0f, 1.0f}) {
    b.Grid(6, 3, [&](float u, float v) {
      // The hem is ragged, between 2.2 and 2.7. The upper edge follows the yard, which rises 0.3
      // over 3.8 m; times the half width of 1.7 that gives the 0.13 per x. The belly is zero at
      // both edges, so the sail stays on its yard.
      const float x = (2 * u - 1) * facing, hem = 2.2f + 0.5f * std::abs(std::sin(x * 7));
      return Vec3(x * 1.7f, Lerp(hem, 4.8f + 0.13f * x, v), 0.25f + 0.6f * std::sin(v * kPi));
    });
  }
}

void DeadTree(MeshBuilder& b) {
  Trunk(b, {-kUp * 0.3f, {0.2f, 1.6f, 0}, {-0.1f, 3, 0.1f}, {0.3f, 4.6f, 0}}, 0.5f, 0.06f, kDriftwood);
  for (int i = 0; i < 5; ++i) {
    // Steps of 140 degrees give 0, 140, 280, 60 and 200, so branches that follow each other in
    // height point in quite different directions.
    const float heading = float(i) * 140, fork = 1.4f + 0.4f * float(i);
    const Vec3 elbow = Around(heading, 1, fork + 0.5f);
    Trunk(b, {{0, fork, 0}, elbow, Around(heading + 20, 1.7f, fork + 1.5f)}, 0.2f, 0.03f, kDriftwood);
    Trunk(b, {elbow, Around(heading - 25, 1.6f, fork + 0.9f)}, 0.09f, 0.02f, kDriftwood);
  }
}

void Stake(MeshBuilder& b) {
  b.Paint(kTimber).Tube(kZero, {0.1f, 1.5f, 0}, 0.16f, 0.12f, 5);
  // The ribbon's ends lie on the stake's own slanting axis, and its radius is a little larger, so
  // the wood doesn't poke through.
  b.Paint(kRibbon).Tube({0.07f, 1.05f, 0}, {0.09f, 1.35f, 0}, 0.17f, 0.16f, 5);
}

/// By eObstacle, and then the stake that marks the edge of the grid.
void Landmark(MeshBuilder& b, int kind) {
  // The position in this list is the landmark's number, so an entry may only move together with
  // the numbering. The stake is number 11.
  static const std::function<void(MeshBuilder&)> kBuilders[] = {Stones,
                                                                [](auto& m) { Palms(m, 1); },
                                                                [](auto& m) { Palms(m, 2); },
                                                                Rock,
                                                                [](auto& m) { Palms(m, 3); },
                                                                Ferns,
                                                                Cacti,
                                                                [](auto& m) { Cask(m, kZero, 2.3f); },
                                                                [](auto& m) { PackingCase(m, kZero, 2.1f); },
                                                                Mast,
                                                                DeadTree,
                                                                Stake};
  // The remainder keeps the index inside the list: 12 builds the stones again.
  kBuilders[size_t(kind) % std::size(kBuilders)](b);
}

// In metres.
constexpr float kIslandReach = 170, kClearingReach = 56;

/// How far a point lies from the middle, on a square with rounded corners.
float Outward(Vec2 at) { return Lerp(std::max(std::abs(at.x), std::abs(at.y)), Length(at), 0.25f); }

/// A sandy clearing under the whole grid, open to the sea in the east and south, with green hills behind it.
float GroundHeight(Vec2 at) {
  constexpr float kSeaBed = -5, kDuneHeight = 2.1f;
  const float swell = PerlinNoise(at.x / 26 + 40, at.y / 26 + 40);
  // With a swell of 0.5 the sand begins to fall at 62 m and reaches the sea bed at 150 m. A swell
  // of 0.6 adds 2.6, which draws the shore that much inwards and makes it irregular.
  const float seaward = InverseLerp(kClearingReach + 6, kIslandReach - 20, Outward(at) + 26 * (swell - 0.5f));
  // The edges are given in falling order, so the step is 1 at the top and 0 at the radius. A swell
  // of 0.5 leaves the height as it is given.
  const auto hill = [&](Vec2 top, float radius, float height) {
    return height * SmoothStep(radius, 0, Distance(at, top)) * (0.6f + 0.8f * swell);
  };
  const float hills = hill({5, 108}, 62, 26) + hill({-100, 40}, 66, 15) + hill({70, 72}, 46, 9) +
                      hill({-78, -62}, 44, 7) + hill({76, -58}, 36, 5);
  // Hills count for nothing within 46 m and in full from 78 m, which keeps the grid's ground level
  // even where a hill's radius overlaps it.
  return Lerp(kDuneHeight + 1.7f * (swell - 0.5f), kSeaBed, seaward) +
         hills * SmoothStep(kClearingReach - 10, kClearingReach + 22, Outward(at));
}

/// The way that the ground faces.
Vec3 GroundSlope(Vec3 at) {
  constexpr float kStep = 1.5f;
  const auto rise = [&](Vec2 way) {
    return GroundHeight(Vec2(at.x, at.z) - way * kStep) - GroundHeight(Vec2(at.x, at.z) + way * kStep);
  };
  // Each sideways part is the height before the point minus the height behind it. Ground that
  // climbs 0.3 m over the 3 m towards +x gives (-0.3, 3, 0), which leans back towards -x.
  return Normalize(Vec3(rise({1, 0}), 2 * kStep, rise({0, 1})));
}

std::shared_ptr<Mesh> BuildGround() {
  const auto ground = [](float u, float v) {
    // The 60 cells span 340 m, about 5.7 m each. Between their corners the mesh is flatter than
    // GroundHeight, so things set by the formula can sit slightly off it.
    const Vec2 at = Vec2(2 * u - 1, 2 * v - 1) * kIslandReach;
    return Vec3(at.x, GroundHeight(at), at.y);
  };
  return MeshBuilder().Grid(60, 60, ground).Build();
}

/// Whether a plant shows over the hills to someone who looks for the treasure, from somewhere in the clearing.
bool IsInSight(Vec3 foot) {
  constexpr float kEyeHeight = 12, kPlantHeight = 3;
  constexpr int kSteps = 12;
  const auto isClear = [&](Vec2 eye) {
    const Vec3 from(eye.x, kEyeHeight, eye.y), to = foot + kUp * kPlantHeight;
    // Both ends are left out, and eleven points between are tested. Over a distance of 120 m they
    // lie 10 m apart, so a narrow crest can slip through.
    for (int i = 1; i < kSteps; ++i) {
      const Vec3 at = Lerp(from, to, float(i) / kSteps);
      if (GroundHeight({at.x, at.z}) > at.y) return false;
    }
    return true;
  };
  return std::ranges::any_of(std::array{Vec2(-40, -40), Vec2(-40, 40), Vec2(40, 40), Vec2(40, -40)}, isClear);
}

/// Most trees stand in groves.
bool IsWooded(Vec3 at) {
  constexpr float kGroveMetres = 24;
  return PerlinNoise(at.x / kGroveMetres + 60, at.z / kGroveMetres + 60) > 0.47f;
}

/// All that grows and lies about on the island.
class Thicket {
public:
  // The four steps share one random stream and one builder. Changing their order, or the number of
  // draws in one, rearranges what comes after it.
  std::shared_ptr<Mesh> Build() {
    SowGrass();
    StrewPebbles();
    PlantWoods();
    SowHerbs();
    return Complete(b);
  }

private:
  static constexpr float kLowestGreen = 2.6f;

  Vec3 Anywhere(float reach) {
    // Two statements fix the order of the draws. As arguments of one call they could be evaluated
    // in either order, depending on the compiler.
    const float x = random.Range(-reach, reach);
    const float z = random.Range(-reach, reach);
    return Vec3(x, GroundHeight({x, z}) - 0.1f, z);
  }

  /// Where nobody takes a palm, a bush or a boulder for a landmark.
  static bool IsBeyondStakes(Vec3 foot) { return Outward({foot.x, foot.z}) >= kClearingReach + 6; }

  /// In patches, which are thickest where the sand ends.
  void SowGrass() {
    constexpr int kPatches = 900, kTuftsInPatch = 3;
    for (int i = 0; i < kPatches; ++i) {
      const Vec3 middle = Anywhere(kClearingReach + 26);
      // One draw settles whether the patch grows, whether it starts with a herb, and how green it
      // is. Low sand keeps about a tenth of its patches, ground above 3.2 keeps them all.
      const float luck = random.Value();
      const float green = SmoothStep(2.3f, 3.2f, middle.y);
      if (luck > 0.1f + 0.9f * green) continue;
      for (int tuft = 0; tuft < kTuftsInPatch; ++tuft) {
        const float heading = random.Range(0.0f, 360.0f);
        const float height = random.Range(0.5f, 1.4f);
        const Vec3 at = middle + Around(heading, 0.6f * float(tuft));
        // Each tuft measures the ground again, as it stands up to 1.2 m from the middle of its
        // patch.
        const Vec3 foot = WithY(at, GroundHeight({at.x, at.z}) - 0.1f);
        if (tuft == 0 && luck < 0.35f * green) {
          Grow(b, Herb(i % 3), foot, height + 0.2f, heading);
        } else {
          Tuft(b, foot, height, heading, Lerp(kDuneGrass, kBush, green * luck));
        }
      }
    }
  }

  void StrewPebbles() {
    constexpr int kPebbles = 50;
    for (int i = 0; i < kPebbles; ++i) {
      const Vec3 foot = Anywhere(kClearingReach);
      const float size = random.Range(0.12f, 0.34f);
      Boulder(b, foot + kUp * 0.1f, Vec3(1.2f, 0.7f, 1) * size, Shade(kBoulder, 0.8f + size));
    }
  }

  /// Palms and bushes, with boulders on the shore.
  void PlantWoods() {
    constexpr int kTries = 2300;
    // Between 0.4 and 2.6 neither branch below applies, which leaves a bare beach between boulders
    // and woods.
    constexpr float kLowestRock = -0.8f, kHighestRock = 0.4f;
    for (int i = 0; i < kTries; ++i) {
      const Vec3 foot = Anywhere(kIslandReach - 30);
      // The size is drawn ahead of the tests, so a try uses three draws whether or not anything is
      // planted.
      const float size = random.Range(0.7f, 1.3f);
      if (!IsBeyondStakes(foot) || !IsInSight(foot)) continue;
      if (foot.y > kLowestGreen) {
        // One try in four ignores the groves, so single plants also stand between them.
        if (i % 4 == 0 || IsWooded(foot)) Plant(i, foot, size);
      } else if (foot.y > kLowestRock && foot.y < kHighestRock && i % 5 == 0) {
        Boulder(b, foot, Vec3(2.6f, 2.2f, 2.2f) * Square(size), Shade(kBoulder, 0.85f));
      }
    }
  }

  void Plant(int number, Vec3 foot, float size) {
    constexpr Color kHibiscus = Hex(0xD8587A);
    // The first test that fits wins: number 21 is a palm although 7 divides it, and 35 is a fern,
    // not a herb.
    if (number % 3 == 0) {
      Palm(b, foot, 9 * size, float(number) * 47);
    } else if (number % 7 == 0) {
      Fern(b, foot, 2 * size, Shade(kFern, 0.85f));
    } else if (number % 5 == 0) {
      Grow(b, Herb(number % 2), foot, 1.7f * size, float(number) * 47);
    } else {
      const Color leaves = number % 13 == 0 ? kHibiscus : Shade(kBush, size);
      Shrub(b, foot - kUp * (0.7f * size), 2.1f * size, leaves, GroundSlope(foot));
    }
  }

  void SowHerbs() {
    constexpr int kHerbs = 4000;
    for (int i = 0; i < kHerbs; ++i) {
      const Vec3 foot = Anywhere(kIslandReach - 30);
      const float size = random.Range(0.8f, 1.5f);
      if (foot.y < kLowestGreen || !IsBeyondStakes(foot) || !IsInSight(foot)) continue;
      if (i % 3 == 0) {
        // Here i is a multiple of 3, so i % 3 would give one kind only. Going through 4 first
        // yields 0, 0, 2, 1 in turn.
        Grow(b, Herb(i % 4 % 3), foot, size, float(i) * 47);
      } else {
        Tuft(b, foot, size, float(i % 360), Lerp(kDuneGrass, kBush, size - 0.5f));
      }
    }
  }

  MeshBuilder b;
  RandomStream random;
};

/// A chevron that lies flat and points along z.
std::shared_ptr<Mesh> BuildArrow() {
  MeshBuilder b;
  for (const float side : {-1.0f, 1.0f})
    Face(b, {{0, 0, 1}, {side * 1.1f, 0, -0.1f}, {side * 1.1f, 0, -0.9f}, {0, 0, 0.2f}}, kUp);
  return b.Build();
}

// Landmark takes a number and so goes through Designs; the other three build a single mesh without
// arguments.
const Designs landmarks("landmark", Landmark);
const MeshGenerator ground("treasure_ground", BuildGround);
const MeshGenerator thicket("treasure_thicket", [] { return Thicket().Build(); });
const MeshGenerator arrow("treasure_arrow", BuildArrow);

}  // namespace
