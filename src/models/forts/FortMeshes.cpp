// Forts, their guns and their islet, and lighthouses. All stand on y = 0 with foundations that reach below it.
#include "engine/Engine.h"
#include "engine/render/MeshBuilder.h"
#include "models/land/Masonry.h"

namespace {

using Masonry::Finish, Masonry::Surface;
using Masonry::kGlass, Masonry::kIron, Masonry::kShadow, Masonry::kTerracotta, Masonry::kWhitewash;

constexpr Color kStone = Finish(0xD8C8A4, Surface::stone);
constexpr Color kDampStone = Finish(0x9A9078, Surface::stone);
constexpr Color kSootyStone = Finish(0x6A6054, Surface::stone);
constexpr Color kPaving = Finish(0xBBA987, Surface::stone);
constexpr Color kTimber = Finish(0x7A3B22);

constexpr float kFoundation = -8;
constexpr float kMerlonPitch = 3.4f;

/// The corners of a bastioned trace, clockwise from above, with the first bastion pointing along +z.
std::vector<Vec3> Trace(int bastions, float radius) {
  // Root, shoulder, point, shoulder and root of a bastion: the share of a side, and of the radius.
  constexpr Vec2 kBastion[] = {{-0.2f, 0.62f}, {-0.19f, 0.79f}, {0, 1}, {0.19f, 0.79f}, {0.2f, 0.62f}};
  std::vector<Vec3> corners;
  for (int i = 0; i < bastions; ++i) {
    for (Vec2 corner : kBastion)
      corners.push_back(Masonry::Around((float(i) + corner.x) * 360 / float(bastions), corner.y * radius));
  }
  return corners;
}

/// A band of battered wall between two corners: it widens by a hundredth for each metre down from `crest`.
void AddCourse(MeshBuilder& b, Vec3 from, Vec3 to, float low, float high, float crest) {
  const auto at = [&](Vec3 corner, float y) { return WithY(corner * (1 + (crest - y) * 0.01f), y); };
  b.Quad(at(to, low), at(to, high), at(from, high), at(from, low));
}

void AddParapet(MeshBuilder& b, Vec3 from, Vec3 to) {
  b.Paint(kWhitewash).Beam(from, to, {1.5f, 0.5f});
  const int merlons = std::max(1, RoundToInt(Distance(from, to) / kMerlonPitch));
  const auto along = [&](float merlon) { return Lerp(from, to, merlon / float(merlons)) + kUp * 0.9f; };
  b.Paint(kStone);
  for (int i = 0; i < merlons; ++i) b.Beam(along(float(i) + 0.2f), along(float(i) + 0.8f), {1, 1.5f});
}

void AddSentryBox(MeshBuilder& b, Vec3 place) {
  b.Place(place).Paint(kWhitewash).Lathe({{0.1f, -2.6f}, {1.2f, -0.4f}, {1.2f, -0.4f}, {1.2f, 2.6f}}, 8);
  b.Paint(kTerracotta).Lathe({{1.5f, 2.5f}, {1.1f, 3.4f}, {0.25f, 4}, {0, 4.8f}}, 8).Place(kZero);
}

void AddWindows(MeshBuilder& b, float width, float y, float z) {
  b.Paint(kGlass);
  const int count = std::max(1, int(width / 3.2f));
  for (int i = 0; i < count; ++i)
    b.Box({(float(i) + 0.5f) / float(count) * width - width / 2, y, 0}, {0.9f, 1.5f, z * 2 + 0.15f});
}

/// A square whitewashed house under a hipped roof.
void AddHouse(MeshBuilder& b, Vec3 place, float width, float height) {
  b.Place(place).Paint(kWhitewash).Box({0, (height - 2) / 2, 0}, {width, height + 2, width});
  for (float yaw : {0.0f, 90.0f}) {
    b.Place(place, {0, yaw, 0});
    for (float y = 2.2f; y < height - 1; y += 3.4f) AddWindows(b, width, y, width / 2);
    const float eave = width / 2 + 0.7f;
    const Vec3 peak(0, height + width * 0.32f, 0);
    b.Paint(kTerracotta).Triangle({-eave, height, -eave}, peak, {eave, height, -eave});
    b.Triangle({eave, height, eave}, peak, {-eave, height, eave});
  }
  b.Place(kZero);
}

std::shared_ptr<Mesh> BuildFort(int bastions, float radius, float height) {
  MeshBuilder b;
  const std::vector<Vec3> trace = Trace(bastions, radius);
  for (size_t i = 0; i < trace.size(); ++i) {
    const Vec3 from = trace[i];
    const Vec3 to = trace[(i + 1) % trace.size()];
    AddCourse(b.Paint(kDampStone), from, to, kFoundation, height * 0.25f, height);
    AddCourse(b.Paint(kStone), from, to, height * 0.25f, height, height);
    b.Paint(kPaving).Triangle(kUp * height, WithY(from, height), WithY(to, height));
    AddParapet(b, WithY(from, height), WithY(to, height));
  }
  for (int i = 0; i < bastions; ++i) AddSentryBox(b, Masonry::Around(float(i) * 360 / float(bastions), radius, height));

  const float keep = radius * 0.42f;
  AddHouse(b, kUp * height, keep, height * 0.85f);
  b.Paint(kTimber).Tube(kUp * height, kUp * (height * 1.85f + keep * 0.32f + 9), 0.3f, 0.14f, 5);
  for (int i = 0; i < bastions; ++i)
    AddHouse(b, Masonry::Around(float(i) * 360 / float(bastions), radius * 0.5f, height), radius * 0.15f,
             height * 0.36f);
  return Masonry::Complete(b);
}

/// What is left of a wall: a row of stumps, sooty where they broke off.
void AddBrokenWall(MeshBuilder& b, Vec3 from, Vec3 to, float height, RandomStream& random) {
  const int stumps = std::max(1, RoundToInt(Distance(from, to) / kMerlonPitch));
  const float yaw = std::atan2(to.x - from.x, to.z - from.z) * kRadToDeg;
  for (int i = 0; i < stumps; ++i) {
    const Vec3 foot = Lerp(from, to, (float(i) + 0.5f) / float(stumps));
    const float breach = SmoothStep(0.3f, 0.65f, PerlinNoise(foot.x * 0.07f + 40, foot.z * 0.07f + 40));
    const float left = height * Lerp(0.2f, 0.9f, breach) * random.Range(0.8f, 1.15f);
    const float length = Distance(from, to) / float(stumps) + 0.3f;
    b.Place(foot, {0, yaw, 0});
    Masonry::Walls(b, kUp * kFoundation, {2.4f, left - kFoundation, length}, kStone, 1.1f, 0.5f);
    Masonry::Floor(b, kUp * left, {2.4f, length}, kSootyStone);
  }
  b.Place(kZero);
}

void AddRubble(MeshBuilder& b, float radius, float height, RandomStream& random) {
  constexpr int kBlocks = 110, kBlocksPerRafter = 8;
  for (int i = 0; i < kBlocks; ++i) {
    const float bearing = random.Range(0.0f, 360.0f);
    const float out = std::sqrt(random.Value());
    const float luck = random.Value();
    b.Place(Masonry::Around(bearing, out * radius, height * std::min(1.0f, 3 - 3 * out)),
            Vec3(luck * 300, bearing, luck * 70));
    if (i % kBlocksPerRafter == 0) {
      b.Paint(kShadow).Box(kZero, {0.6f, 12, 0.6f});
    } else {
      b.Paint(luck > 0.85f ? kTerracotta : Lerp(kSootyStone, kStone, luck))
          .Box(kZero, Vec3(2, 1.3f, 1.5f) * (0.8f + luck));
    }
  }
}

/// The same fort after its magazine has blown up.
std::shared_ptr<Mesh> BuildRuin(int bastions, float radius, float height) {
  MeshBuilder b;
  RandomStream random(bastions);
  const float floor = height * 0.2f;
  const std::vector<Vec3> trace = Trace(bastions, radius);
  for (size_t i = 0; i < trace.size(); ++i) {
    const Vec3 from = trace[i];
    const Vec3 to = trace[(i + 1) % trace.size()];
    AddBrokenWall(b, from, to, height, random);
    b.Paint(kSootyStone).Triangle(kUp * floor, WithY(from, floor), WithY(to, floor));
  }
  for (float corner : {45.0f, 135.0f, 225.0f})
    AddBrokenWall(b, Masonry::Around(corner, radius * 0.3f), Masonry::Around(corner + 90, radius * 0.3f), height * 1.7f,
                  random);
  AddRubble(b, radius, floor, random);
  return Masonry::Complete(b);
}

std::shared_ptr<Mesh> BuildLighthouse(float height) {
  constexpr int kBands = 5;
  const auto radiusAt = [&](float y) { return Lerp(2.6f + height * 0.07f, 2.2f, y / height); };
  MeshBuilder b;
  b.Paint(kDampStone).Tube(kUp * kFoundation, kUp * 1.5f, radiusAt(0) + 2, radiusAt(0) + 1, 12);
  for (int band = 0; band < kBands; ++band) {
    const float low = height * float(band) / kBands;
    const float high = low + height / kBands;
    b.Paint(band % 2 ? kTerracotta : kWhitewash).Tube(kUp * low, kUp * high, radiusAt(low), radiusAt(high), 12, false);
    const float middle = (low + high) / 2;
    b.Paint(kGlass).Box(kUp * middle,
                        band % 2 ? Vec3(radiusAt(middle) * 2, 1.3f, 0.7f) : Vec3(0.7f, 1.3f, radiusAt(middle) * 2));
  }
  AddHouse(b, {radiusAt(0) + 3, 0, 0}, 7, 4);

  b.Place(kUp * height).Paint(kStone).Tube(-kUp, kUp * 0.3f, 2.2f, 3.3f, 12);
  b.Paint(kIron);
  for (float degrees = 0; degrees < 360; degrees += 45) {
    b.Beam(Masonry::Around(degrees, 1.8f), Masonry::Around(degrees, 1.8f, 3.4f), Vec2(0.2f));
    b.Beam(Masonry::Around(degrees, 3.1f), Masonry::Around(degrees, 3.1f, 1.4f), Vec2(0.12f));
    b.Beam(Masonry::Around(degrees, 3.1f, 1.4f), Masonry::Around(degrees + 45, 3.1f, 1.4f), Vec2(0.12f));
  }
  b.Paint(kGlass).Tube(kZero, kUp * 3.4f, 1.6f, 1.6f, 8, false);
  b.Paint(Finish(0x3F7F6C)).Lathe({{2.4f, 3.3f}, {1.6f, 4.5f}, {0.3f, 5.2f}, {0, 6.6f}});
  return Masonry::Complete(b);
}

/// On a high carriage, to fire over the parapet along +z.
std::shared_ptr<Mesh> BuildGun() {
  MeshBuilder b;
  b.Paint(kTimber).Box({0, 0.9f, -0.4f}, {1.3f, 1.5f, 2.8f});
  for (float z : {-1.3f, 0.6f}) b.Paint(kShadow).Tube({-0.9f, 0.5f, z}, {0.9f, 0.5f, z}, 0.5f, 0.5f);
  b.Paint(kIron).Tube({0, 1.95f, -1.5f}, {0, 2.25f, 3}, 0.52f, 0.32f).Sphere({0, 1.95f, -1.5f}, Vec3(0.5f), 8);
  return Masonry::Complete(b);
}

// The islet is drawn at a third of its width, and stretched to one of several heights (see FortGenerator).

constexpr float kIsletStretch = 3;
constexpr float kIsletRadius = 38;
constexpr float kPlateauRadius = 16;
constexpr float kPlateauHeight = 13;

Vec3 IsletPoint(float u, float v) {
  const float radius = kIsletRadius * (1 - v);
  const Vec3 place = Masonry::Around(-360 * u, radius);
  const float slope = InverseLerp(kIsletRadius, kPlateauRadius, radius);
  const float crags = PerlinNoise(place.x * 0.11f + 7, place.z * 0.11f + 3) +
                      0.4f * PerlinNoise(place.x * 0.3f + 20, place.z * 0.3f + 20);
  const float profile = slope + (crags - 0.7f) * 0.42f * std::sin(slope * kPi);
  return WithY(place, Lerp(-2, kPlateauHeight, profile));
}

/// Most of its cells lie on the slopes and along the shore, none where only the fort is seen.
std::shared_ptr<Mesh> BuildIslet() {
  constexpr int kAround = 64, kRows = 14;
  constexpr float kPlateau = 1 - kPlateauRadius / kIsletRadius;
  const auto point = [](float u, float v) { return IsletPoint(u, v < 1 ? v * kPlateau * kRows / (kRows - 1) : 1); };
  return MeshBuilder().Grid(kAround, kRows, point).Build();
}

// The sea meets the islet somewhere between these heights above its foot (see FortGenerator).
constexpr float kLowestShore = 3, kHighestShore = 9;
constexpr float kStep = 0.03f;

/// How far in from the islet's rim the ground has risen to a height, if it does so before the fort.
float InwardAtHeight(float around, float height, Vec3 stretch, float from) {
  constexpr float kFort = 0.5f;
  while (from < kFort && IsletPoint(around, from).y * stretch.y < height) from += kStep;
  return from;
}

/// The way that the ground faces.
Vec3 SlopeAt(float around, float inward, Vec3 stretch) {
  const Vec3 climb = (IsletPoint(around, inward + kStep) - IsletPoint(around, inward - kStep)) * stretch;
  const Vec3 along = (IsletPoint(around + kStep, inward) - IsletPoint(around - kStep, inward)) * stretch;
  const Vec3 normal = Normalize(Cross(climb, along));
  return normal.y < 0 ? -normal : normal;
}

void StrewBoulders(MeshBuilder& b, RandomStream& random, Vec3 stretch) {
  constexpr int kBoulders = 36;
  for (int i = 0; i < kBoulders; ++i) {
    const float around = random.Value();
    const float inward = InwardAtHeight(around, random.Range(kLowestShore, kHighestShore), stretch, 0.1f);
    const float size = random.Range(0.7f, 2.1f);
    const float shade = random.Value();
    // The steeper the shore, the deeper a boulder lies in it, so that none shows its underside.
    const Vec3 climb = (IsletPoint(around, inward + kStep) - IsletPoint(around, inward - kStep)) * stretch;
    const float sunk = 1.6f * std::min(std::abs(climb.y) / Length(WithY(climb, 0)), 1.0f);
    Masonry::Boulder(b, IsletPoint(around, inward) * stretch - kUp * (sunk * size), Vec3(2.7f, 2, 2.2f) * size,
                     Lerp(Hex(0x8A8070), Hex(0xC8BA9C), shade));
  }
}

/// Boulders along the shore, and what grows above them, the same every time. All have their true size, so they depend
/// on how high the islet is stretched.
std::shared_ptr<Mesh> BuildGrowth(float rise) {
  constexpr int kPlants = 100;
  const Vec3 stretch(kIsletStretch, rise, kIsletStretch);
  MeshBuilder b;
  RandomStream random(1768);
  StrewBoulders(b, random, stretch);
  for (int i = 0; i < kPlants; ++i) {
    const float around = random.Value();
    const float inward = random.Range(InwardAtHeight(around, kHighestShore, stretch, 0.36f), 0.57f);
    const float size = random.Range(0.6f, 1.2f);
    const float shade = random.Value();
    const Vec3 foot = IsletPoint(around, inward) * stretch, slope = SlopeAt(around, inward, stretch);
    if (i % 21 == 15) {
      Masonry::Palm(b, foot - kUp * 0.3f, 12 * size, 360 * shade);
      continue;
    }
    const size_t first = size_t(b.VertexCount());
    if (i % 3 == 0) {
      Masonry::Shrub(b, foot - kUp * (0.9f * size), 2.4f * size, Lerp(Hex(0x4C7F36), Hex(0x86A84E), shade), slope);
    } else if (i % 3 == 1) {
      Masonry::Tuft(b, foot - kUp * 0.2f, 1.7f * size, 360 * shade, Hex(0xA5B45C));
    } else {
      Masonry::Grow(b, Masonry::Herb(i % 5 % 3), foot - kUp * 0.2f, 1.7f * size, 360 * shade);
    }
    // They are lit as the slope is, or they would shine on the side where no sun comes.
    std::vector<Vec3>& normals = b.Draft().normals;
    for (size_t j = first; j < normals.size(); ++j) normals[j] = Normalize(0.5f * normals[j] + slope);
  }
  return Masonry::Complete(b);
}

/// The arguments are "BASTIONS RADIUS HEIGHT".
template <auto build>
std::shared_ptr<Mesh> BuildToPlan(std::string_view arguments) {
  Vec3 plan;
  ReadValue(plan, arguments);
  return build(int(plan.x), plan.y, plan.z);
}

const MeshGenerator fort("fort", BuildToPlan<BuildFort>);
const MeshGenerator ruin("fort_ruin", BuildToPlan<BuildRuin>);

/// "lighthouse HEIGHT", to the gallery.
const MeshGenerator lighthouse("lighthouse", [](std::string_view arguments) {
  const std::optional<float> height = Str::ParseFloat(arguments);
  return height ? BuildLighthouse(*height) : nullptr;
});

const MeshGenerator gun("fort_gun", BuildGun);
const MeshGenerator islet("fort_islet", BuildIslet);

/// "fort_islet_growth RISE", by how much the islet is stretched upward.
const MeshGenerator growth("fort_islet_growth", [](std::string_view arguments) {
  const std::optional<float> rise = Str::ParseFloat(arguments);
  return rise ? BuildGrowth(*rise) : nullptr;
});

}  // namespace
