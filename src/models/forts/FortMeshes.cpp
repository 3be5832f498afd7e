// Forts, their guns and their islet, and lighthouses. All stand on y = 0 with foundations that reach below it.
#include "engine/Engine.h"
#include "engine/render/MeshBuilder.h"

namespace {

constexpr Color kStone = Hex(0xD2C4A4);
constexpr Color kDampStone = Hex(0x9A9078);
constexpr Color kPaving = Hex(0xBBA987);
constexpr Color kWhitewash = Hex(0xFAF5E8);
constexpr Color kTerracotta = Hex(0xBC5B36);
constexpr Color kOpening = Hex(0x2A2018);
constexpr Color kIron = Hex(0x2C2E33);
constexpr Color kTimber = Hex(0x7A3B22);

constexpr float kFoundation = -8;
constexpr float kMasonryTile = 7;  // Metres of wall that the texture covers.
constexpr float kMerlonPitch = 3.4f;

/// A point on the compass: clockwise from +z.
Vec3 Around(float degrees, float radius, float y = 0) { return Euler(0, degrees, 0) * Vec3(0, y, radius); }

/// The corners of a bastioned trace, clockwise from above, with the first bastion pointing along +z.
std::vector<Vec3> Trace(int bastions, float radius) {
  // Root, shoulder, point, shoulder and root of a bastion: the share of a side, and of the radius.
  constexpr Vec2 kBastion[] = {{-0.2f, 0.62f}, {-0.19f, 0.79f}, {0, 1}, {0.19f, 0.79f}, {0.2f, 0.62f}};
  std::vector<Vec3> corners;
  for (int i = 0; i < bastions; ++i) {
    for (Vec2 corner : kBastion)
      corners.push_back(Around((float(i) + corner.x) * 360 / float(bastions), corner.y * radius));
  }
  return corners;
}

/// A band of battered wall between two corners: it widens by a hundredth for each metre down from `crest`.
void AddCourse(MeshBuilder& b, Vec3 from, Vec3 to, float low, float high, float crest) {
  const auto at = [&](Vec3 corner, float y) { return WithY(corner * (1 + (crest - y) * 0.01f), y); };
  b.Quad(at(to, low), at(to, high), at(from, high), at(from, low), Vec2(0, low) / kMasonryTile,
         Vec2(Distance(from, to), high) / kMasonryTile);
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
  b.Paint(kOpening);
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
  for (int i = 0; i < bastions; ++i) AddSentryBox(b, Around(float(i) * 360 / float(bastions), radius, height));

  const float keep = radius * 0.42f;
  AddHouse(b, kUp * height, keep, height * 0.85f);
  b.Paint(kTimber).Tube(kUp * height, kUp * (height * 1.85f + keep * 0.32f + 9), 0.3f, 0.14f, 5);
  return b.Build();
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
    b.Paint(kOpening).Box(kUp * middle,
                          band % 2 ? Vec3(radiusAt(middle) * 2, 1.3f, 0.7f) : Vec3(0.7f, 1.3f, radiusAt(middle) * 2));
  }
  AddHouse(b, {radiusAt(0) + 3, 0, 0}, 7, 4);

  b.Place(kUp * height).Paint(kStone).Tube(-kUp, kUp * 0.3f, 2.2f, 3.3f, 12);
  b.Paint(kIron);
  for (float degrees = 0; degrees < 360; degrees += 45) {
    b.Beam(Around(degrees, 1.8f), Around(degrees, 1.8f, 3.4f), Vec2(0.2f));
    b.Beam(Around(degrees, 3.1f), Around(degrees, 3.1f, 1.4f), Vec2(0.12f));
    b.Beam(Around(degrees, 3.1f, 1.4f), Around(degrees + 45, 3.1f, 1.4f), Vec2(0.12f));
  }
  return b.Paint(Hex(0x3F7F6C)).Lathe({{2.4f, 3.3f}, {1.6f, 4.5f}, {0.3f, 5.2f}, {0, 6.6f}}).Build();
}

/// On a high carriage, to fire over the parapet along +z.
std::shared_ptr<Mesh> BuildGun() {
  MeshBuilder b;
  b.Paint(kTimber).Box({0, 0.9f, -0.4f}, {1.3f, 1.5f, 2.8f});
  for (float z : {-1.3f, 0.6f}) b.Paint(kOpening).Tube({-0.9f, 0.5f, z}, {0.9f, 0.5f, z}, 0.5f, 0.5f);
  b.Paint(kIron).Tube({0, 1.95f, -1.5f}, {0, 2.25f, 3}, 0.52f, 0.32f).Sphere({0, 1.95f, -1.5f}, Vec3(0.5f), 8);
  return b.Build();
}

// The islet is drawn at a third of its width, and stretched to one of several heights.

constexpr float kIsletRadius = 38;
constexpr float kPlateauRadius = 16;
constexpr float kPlateauHeight = 13;

Vec3 IsletPoint(float u, float v) {
  const float radius = kIsletRadius * (1 - v);
  const Vec3 place = Around(-360 * u, radius);
  const float slope = InverseLerp(kIsletRadius, kPlateauRadius, radius);
  const float crags = PerlinNoise(place.x * 0.11f + 7, place.z * 0.11f + 3) +
                      0.4f * PerlinNoise(place.x * 0.3f + 20, place.z * 0.3f + 20);
  const float profile = slope + (crags - 0.7f) * 0.42f * std::sin(slope * kPi);
  return WithY(place, Lerp(-2, kPlateauHeight, profile));
}

std::shared_ptr<Mesh> BuildIslet() { return MeshBuilder().Grid(44, 22, IsletPoint).Build(); }

/// Boulders along the shore and bushes above them, the same every time.
std::shared_ptr<Mesh> BuildDressedIslet() {
  constexpr int kBoulders = 46, kBushes = 44;
  MeshBuilder b;
  b.Append(*BuildIslet());
  b.smooth = false;
  RandomStream random(1768);
  for (int i = 0; i < kBoulders + kBushes; ++i) {
    const bool bush = i >= kBoulders;
    const float around = random.Value();
    const float inward = bush ? random.Range(0.4f, 0.57f) : random.Range(0.12f, 0.46f);
    const float size = bush ? random.Range(0.6f, 1.2f) : random.Range(0.7f, 2.1f);
    const float shade = random.Value();
    b.Paint(bush ? Lerp(Hex(0x2C5626), Hex(0x5C8A38), shade) : Lerp(Hex(0x6E675C), Hex(0xB0A58E), shade));
    b.Place(IsletPoint(around, inward), {0, shade * 360, 0}).Sphere(kZero, Vec3(1, 1.3f, 0.8f) * size, 5);
  }
  return b.Build();
}

/// "fort BASTIONS RADIUS HEIGHT"
const MeshGenerator fort("fort", [](std::string_view arguments) {
  Vec3 plan;
  ReadValue(plan, arguments);
  return BuildFort(int(plan.x), plan.y, plan.z);
});

/// "lighthouse HEIGHT", to the gallery.
const MeshGenerator lighthouse("lighthouse", [](std::string_view arguments) {
  const std::optional<float> height = Str::ParseFloat(arguments);
  return height ? BuildLighthouse(*height) : nullptr;
});

const MeshGenerator gun("fort_gun", BuildGun);
const MeshGenerator islet("fort_islet", BuildDressedIslet);
const MeshGenerator ground("fort_islet_ground", BuildIslet);

}  // namespace
