// Sailor figures: "sailor" and a pose, or one limb of the figure that walks. A figure has a face and
// hands for a captain on deck, a hundred triangles from the orbiting camera, and is a speck beyond that.
#include "models/ships/Joinery.h"

namespace {

constexpr float kPortraitWithinMetres = 20;
constexpr Color kSkin = Finish(Coat::skin), kShirt = Finish(Coat::shirt), kHeadgear = Finish(Coat::headgear);
constexpr Color kSteel = Finish(Hex(0xD4DADF));

/// Where the joints of a figure's right side are; it faces z with its feet at the origin.
struct Pose {
  std::string_view name;
  Vec3 hip, chest, elbow, hand;
  float stride;  ///< How far the left foot is ahead of the right.
  bool rammer, tricorn;
  bool sabre = false;
};

constexpr Pose kPoses[] = {
    {"haul", {0, 0.78f, -0.1f}, {0, 1.27f, 0.16f}, {0.27f, 1, 0.26f}, {0.1f, 0.85f, 0.5f}, 0.6f, false, false},
    {"ram", {0, 0.86f, 0}, {0, 1.4f, 0.07f}, {0.29f, 1.12f, 0.13f}, {0.06f, 1.12f, 0.36f}, 0.35f, true, false},
    {"fight",
     {0, 0.8f, -0.08f},
     {0, 1.33f, 0.1f},
     {0.36f, 1.2f, 0.28f},
     {0.24f, 1.42f, 0.52f},
     0.7f,
     false,
     false,
     true},
    {"helm", {0, 0.9f, 0}, {0, 1.44f, 0.02f}, {0.3f, 1.2f, 0.16f}, {0.36f, 1.36f, 0.44f}, 0.1f, false, true},
    {"stand", {0, 0.9f, 0}, {0, 1.44f, 0}, {0.33f, 1.15f, -0.04f}, {0.2f, 0.94f, 0.06f}, 0.12f, false, true},
};
constexpr const Pose& kStanding = kPoses[4];

class Sculptor {
public:
  explicit Sculptor(bool closeUp) : portrait(closeUp) {}

  Sculptor& Figure(const Pose& pose) {
    Trunk(pose);
    b.BothSides([&] { Arm(pose.chest + Vec3(0.18f, -0.06f, 0), pose.elbow, pose.hand); });
    for (const float side : {-1.0f, 1.0f})
      Leg(pose.hip + kRight * 0.08f * side, Vec3(0.15f, 0, -pose.stride / 2) * side);
    if (pose.rammer) b.Paint(Finishes::kPine).Tube({0, 0.1f, 0.5f}, {0, 2, 0.26f}, 0.022f, 0.03f, Sides(3), false);
    if (pose.sabre) b.Paint(kSteel).Tube(pose.hand, pose.hand + Vec3(-0.06f, 0.62f, 0.38f), 0.03f, 0.012f, 3, false);
    return *this;
  }

  Sculptor& Trunk(const Pose& pose) {
    const float back = Distance(pose.hip, pose.chest);
    b.transform = Compose(pose.hip, FromToRotation(kUp, pose.chest - pose.hip), {1, 1, 0.74f});
    b.Paint(kHeadgear).Lathe({{0.19f, -0.04f}, {0.175f, 0.1f}}, Sides(5));
    b.Paint(kShirt).Lathe({{0.175f, 0.1f}, {0.225f, back - 0.05f}, {0.05f, back + 0.06f}}, Sides(5));
    b.Place(pose.chest + Normalize(pose.chest - pose.hip) * 0.17f);
    Head(pose.tricorn);
    b.Place(kZero);
    return *this;
  }

  Sculptor& Arm(Vec3 shoulder, Vec3 elbow, Vec3 hand) {
    b.Paint(kShirt).Tube(shoulder, Lerp(elbow, hand, 0.08f), 0.075f, 0.062f, Sides(3), portrait);
    b.Paint(kSkin).Tube(elbow, hand, 0.052f, 0.036f, Sides(3), false);
    if (portrait) b.Sphere(hand, Vec3(0.052f), 5);
    return *this;
  }

  Sculptor& Leg(Vec3 hip, Vec3 foot) {
    const Vec3 shin = Lerp(hip, foot, 0.66f) + kForward * 0.05f;
    b.Paint(Finish(Coat::trousers)).Tube(hip, shin, 0.11f, 0.095f, Sides(4), false);
    b.Paint(Finishes::kDarkOak).Tube(Lerp(shin, hip, 0.1f), foot, 0.07f, 0.058f, Sides(3), false);
    if (portrait) b.Sphere(foot + Vec3(0, 0.03f, 0.06f), {0.062f, 0.055f, 0.14f}, 5);
    return *this;
  }

  /// Tells the shader how a posed figure stirs: it sways the more the higher it is, and works with its hands.
  Sculptor& Enliven() {
    for (const Vec3& point : b.Draft().vertices) {
      const float aloft = Clamp01(point.y - 0.6f), away = Length(Vec2(point.x, point.z));
      b.Draft().uv2.emplace_back(aloft, aloft > 0 ? Clamp01(4 * (away - 0.25f)) : 0);
    }
    return *this;
  }

  std::shared_ptr<Mesh> Build() { return b.Build(); }

private:
  int Sides(int fewest) const { return portrait ? fewest + 3 : fewest; }

  void Head(bool tricorn) {
    if (portrait) {
      b.Paint(kSkin).Sphere(kZero, {0.105f, 0.128f, 0.115f}, 8);
      b.Tube({0, -0.005f, 0.09f}, {0, -0.025f, 0.145f}, 0.028f, 0.008f, 3, false);
      b.Paint(Finishes::kDarkOak).Sphere({0, -0.075f, 0.03f}, {0.088f, 0.07f, 0.088f}, 5);
      b.Paint(Finishes::kGloom);
      b.BothSides([&] { b.Panel({0.043f, 0.018f, 0.108f}, {0.014f, 0, -0.005f}, kUp * 0.01f, kForward); });
    } else {
      b.Paint(kSkin).Lathe({{0.06f, -0.13f}, {0.115f, 0.05f}}, 5);
    }
    b.Paint(kHeadgear).Lathe({{0.116f, 0.045f}, {0.09f, 0.125f}, {0, 0.155f}}, Sides(5));
    if (tricorn) b.Lathe({{0.15f, 0.045f}, {0.27f, 0.13f}, {0, 0.08f}}, 3);
  }

  const bool portrait;
  Joinery b;
};

std::shared_ptr<Mesh> Posed(const Pose& pose) {
  const std::shared_ptr<Mesh> figure = Sculptor(false).Figure(pose).Enliven().Build();
  figure->coarse =
      MeshBuilder().Paint(kShirt).Tube(kUp * 0.5f, pose.chest + kUp * 0.25f, 0.25f, 0.15f, 3, false).Build();
  figure->coarseDistance = Joinery::kCoarseBeyondMetres;
  const std::shared_ptr<Mesh> portrait = Sculptor(true).Figure(pose).Enliven().Build();
  portrait->coarse = figure;
  portrait->coarseDistance = kPortraitWithinMetres;
  return portrait;
}

const MeshGenerator sailor("sailor", [](std::string_view part) -> std::shared_ptr<Mesh> {
  for (const Pose& pose : kPoses)
    if (pose.name == part) return Posed(pose);
  if (part == "trunk") return Sculptor(true).Trunk(kStanding).Build();
  if (part == "arm") return Sculptor(true).Arm(kZero, {0.07f, -0.29f, 0}, {0.07f, -0.54f, 0.1f}).Build();
  if (part == "leg") return Sculptor(true).Leg(kZero, -kStanding.hip).Build();
  return nullptr;
});

}  // namespace
