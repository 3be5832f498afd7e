// Sailor figures: "sailor" and a pose, or one limb of the figure that walks. A figure has a face and
// hands for a captain on deck, a hundred triangles from the orbiting camera, and is a speck beyond that.
#include "models/ships/Joinery.h"

namespace {

constexpr float kPortraitWithinMetres = 20;
constexpr Color kSkin = Finish(Coat::skin), kShirt = Finish(Coat::shirt), kTrousers = Finish(Coat::trousers),
                kHeadgear = Finish(Coat::headgear);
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
    const Vec3 spine = Normalize(pose.chest - pose.hip);
    b.transform = Compose(pose.hip, FromToRotation(kUp, spine), {1, 1, 0.74f});
    if (portrait) {
      b.Paint(kTrousers).Lathe({{0.02f, -0.13f}, {0.155f, -0.07f}, {0.18f, 0.02f}}, 10);
      b.Paint(kHeadgear).Lathe({{0.17f, -0.01f}, {0.19f, 0.03f}, {0.185f, 0.08f}, {0.16f, 0.11f}}, 10);
      b.Paint(kShirt).Lathe({{0.165f, 0.08f},
                             {0.19f, 0.24f},
                             {0.215f, 0.4f},
                             {0.205f, back - 0.04f},
                             {0.15f, back + 0.02f},
                             {0.07f, back + 0.055f}},
                            10);
      b.Place(kZero).Paint(kSkin).Tube(pose.chest, pose.chest + spine * 0.16f, 0.062f, 0.055f, 7, false);
    } else {
      b.Paint(kHeadgear).Lathe({{0.19f, -0.04f}, {0.175f, 0.1f}}, 5);
      b.Paint(kShirt).Lathe({{0.175f, 0.1f}, {0.225f, back - 0.05f}, {0.05f, back + 0.06f}}, 5);
    }
    b.Place(pose.chest + spine * (portrait ? 0.21f : 0.17f));
    Head(pose.tricorn);
    b.Place(kZero);
    return *this;
  }

  Sculptor& Arm(Vec3 shoulder, Vec3 elbow, Vec3 hand) {
    if (portrait) {
      const Vec3 cuff = Lerp(elbow, hand, 0.2f);
      b.Paint(kShirt).Sphere(shoulder, Vec3(0.078f), 7);
      b.Tube({shoulder, Lerp(shoulder, elbow, 0.85f), cuff}, 0.076f, 0.062f, 7);
      b.Paint(kSkin).Tube(Lerp(elbow, hand, 0.1f), hand, 0.05f, 0.034f, 6, false);
      b.Sphere(hand, {0.045f, 0.05f, 0.055f}, 6);
      return *this;
    }
    b.Paint(kShirt).Tube(shoulder, Lerp(elbow, hand, 0.08f), 0.075f, 0.062f, 3, false);
    b.Paint(kSkin).Tube(elbow, hand, 0.052f, 0.036f, 3, false);
    return *this;
  }

  Sculptor& Leg(Vec3 hip, Vec3 foot) {
    const Vec3 shin = Lerp(hip, foot, 0.66f) + kForward * 0.05f;
    b.Paint(kTrousers).Tube(hip, shin, 0.105f, 0.085f, Sides(4), false);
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
    if (!portrait) {
      b.Paint(kSkin).Lathe({{0.06f, -0.13f}, {0.115f, 0.05f}}, 5);
      b.Paint(kHeadgear).Lathe({{0.116f, 0.045f}, {0.09f, 0.125f}, {0, 0.155f}}, 5);
      if (tricorn) b.Lathe({{0.15f, 0.045f}, {0.24f, 0.12f}, {0, 0.08f}}, 3);
      return;
    }
    b.Paint(kSkin).Sphere(kZero, {0.1f, 0.128f, 0.112f}, 10);
    b.Tube({0, 0.005f, 0.09f}, {0, -0.025f, 0.138f}, 0.016f, 0.018f, 5);
    b.BothSides([&] { b.Sphere({0.1f, -0.01f, 0}, {0.014f, 0.032f, 0.022f}, 5); });
    b.Paint(Finishes::kDarkOak);
    b.Sphere({0, 0.012f, -0.024f}, {0.108f, 0.126f, 0.108f}, 10);  // hair
    b.Sphere({0, -0.085f, 0.042f}, {0.07f, 0.055f, 0.066f}, 7);    // beard
    b.BothSides([&] { b.Panel({0.042f, 0.04f, 0.107f}, {0.022f, 0, -0.008f}, kUp * 0.005f, kForward); });
    b.Paint(Finishes::kGloom);
    b.BothSides([&] { b.Panel({0.041f, 0.016f, 0.109f}, {0.012f, 0, -0.004f}, kUp * 0.008f, kForward); });
    b.Paint(kHeadgear).Lathe({{0.117f, 0.05f}, {0.112f, 0.09f}, {0.074f, 0.14f}, {0, 0.158f}}, 10);
    if (tricorn) {
      Brim();
    } else {
      b.Sphere({0, 0.05f, -0.12f}, Vec3(0.026f), 5);  // the knot of his kerchief
      b.Tube({0, 0.05f, -0.12f}, {0.03f, -0.05f, -0.16f}, 0.01f, 0.03f, 3, false);
    }
  }

  /// Turned up on three sides, with a corner to the front.
  void Brim() {
    const auto edge = [](float out) {
      return Trace(18, [&](float t) {
        const float corner = 0.5f + 0.5f * std::cos(6 * kPi * t);
        return Euler(0, 360 * t, 0) *
               Vec3(0, 0.055f + out * (0.085f - 0.06f * corner), 0.112f + out * (0.03f + 0.05f * corner));
      });
    };
    b.Loft({edge(0), edge(1)}).Loft({edge(1), edge(0)});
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
