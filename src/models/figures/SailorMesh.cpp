// Figures: "sailor" and a pose, one limb of the sailor who walks, or "townsfolk", who stand about in a crowd.
// A figure bears a look from two metres, is a hundred triangles from the orbiting camera, and a speck beyond that.
#include <utility>

#include "models/ships/Joinery.h"

namespace {

constexpr float kPortraitWithinMetres = 20, kShipmateWithinMetres = 6;
/// How much rounder than a portrait he is who stands beside the player.
constexpr float kShipmateRoundness = 1.7f;
constexpr float kLean = 0.74f;  ///< A trunk's depth over its width.

enum class Hat { kerchief, tricorn, straw, bonnet };

/// What a figure wears: the coats of its material, or colours of its own.
struct Wardrobe {
  Color skin = Finish(Coat::skin), shirt = Finish(Coat::shirt), trousers = Finish(Coat::trousers);
  Color headgear = Finish(Coat::headgear), hair = Finishes::kDarkOak;
  Hat hat = Hat::kerchief;
  bool skirt = false;
};

/// Where the joints of a figure's right side are; it faces z with its feet at the origin.
struct Pose {
  std::string_view name;
  Vec3 hip, chest, elbow, hand;
  float stride;  ///< How far the left foot is ahead of the right.
  Hat hat = Hat::kerchief;
  bool rammer = false, sabre = false;
};

constexpr Pose kPoses[] = {
    {"haul", {0, 0.78f, -0.1f}, {0, 1.27f, 0.16f}, {0.27f, 1, 0.26f}, {0.1f, 0.85f, 0.5f}, 0.6f},
    {"ram", {0, 0.86f, 0}, {0, 1.4f, 0.07f}, {0.29f, 1.12f, 0.13f}, {0.06f, 1.12f, 0.36f}, 0.35f, Hat::kerchief, true},
    {"fight",
     {0, 0.8f, -0.08f},
     {0, 1.33f, 0.1f},
     {0.36f, 1.2f, 0.28f},
     {0.24f, 1.42f, 0.52f},
     0.7f,
     Hat::kerchief,
     false,
     true},
    {"helm", {0, 0.9f, 0}, {0, 1.44f, 0.02f}, {0.3f, 1.2f, 0.16f}, {0.36f, 1.36f, 0.44f}, 0.1f, Hat::tricorn},
    // Castaways. Those in a boat sit in it to the waist.
    {"hail", {0, 0.9f, 0}, {0, 1.44f, 0.02f}, {0.36f, 1.56f, 0.1f}, {0.4f, 1.86f, 0.16f}, 0.3f},
    {"adrift 0", {0, 0.5f, 0}, {0, 1.03f, 0.05f}, {0.31f, 0.76f, 0.1f}, {0.14f, 0.62f, 0.34f}, 0},
    {"adrift 1", {0, 0.5f, 0}, {0, 1.04f, 0}, {0.36f, 1.14f, 0.08f}, {0.4f, 1.44f, 0.14f}, 0},
    {"stand", {0, 0.9f, 0}, {0, 1.44f, 0}, {0.33f, 1.15f, -0.04f}, {0.2f, 0.94f, 0.06f}, 0.12f, Hat::tricorn},
};
constexpr const Pose& kStanding = kPoses[std::size(kPoses) - 1];
/// In talk, or waiting, or with something in the hands.
constexpr Pose kAtLeisure[] = {
    {"talk", {0, 0.9f, 0}, {0, 1.44f, 0}, {0.3f, 1.16f, 0.04f}, {0.26f, 1.2f, 0.3f}, 0.16f},
    {"wait", {0, 0.9f, 0}, {0, 1.44f, 0}, {0.33f, 1.15f, -0.04f}, {0.2f, 0.94f, 0.06f}, 0.06f},
    {"show", {0, 0.89f, 0}, {0, 1.42f, 0.03f}, {0.27f, 1.13f, 0.1f}, {0.08f, 1.08f, 0.3f}, 0.2f},
};

struct Girth {
  Vec3 at;
  float radius;
};

class Sculptor {
public:
  /// Whoever stands alone may be rounder than one of a crowd.
  explicit Sculptor(Detail detail, Wardrobe clothes = {}, float roundness = 1)
      : wardrobe(clothes), roundness(roundness), b(detail) {}

  Sculptor& Figure(const Pose& pose) {
    Trunk(pose);
    b.BothSides([&] { Arm(pose.chest + Vec3(0.18f, -0.06f, 0), pose.elbow, pose.hand); });
    if (wardrobe.skirt || !b.fine) {
      Skirt(pose.hip);
    } else {
      for (const float side : {-1.0f, 1.0f}) {
        const Vec3 hip = pose.hip + kRight * 0.08f * side, foot = Vec3(0.15f, 0, -pose.stride / 2) * side;
        const Vec3 knee = Lerp(hip, foot, 0.52f) + kForward * 0.05f;
        Thigh(hip, knee).Shin(knee, foot);
      }
    }
    if (pose.rammer) b.Paint(Finishes::kPine).Tube({0, 0.1f, 0.5f}, {0, 2, 0.26f}, 0.022f, 0.03f, 3, false);
    if (pose.sabre) Sabre(pose.hand);
    return *this;
  }

  Sculptor& Trunk(const Pose& pose) {
    const float back = Distance(pose.hip, pose.chest);
    const Vec3 spine = Normalize(pose.chest - pose.hip);
    b.transform = Compose(pose.hip, FromToRotation(kUp, spine), {1, 1, kLean});
    if (b.closeUp) {
      DressTrunk(back);
      b.Place(kZero).Paint(wardrobe.skin).Tube(pose.chest, pose.chest + spine * 0.14f, 0.062f, 0.055f, Round(5), false);
    } else if (b.fine) {
      b.Paint(wardrobe.headgear).Lathe({{0.19f, -0.04f}, {0.175f, 0.1f}}, 5);
      b.Paint(wardrobe.shirt).Lathe({{0.175f, 0.1f}, {0.225f, back - 0.05f}, {0.05f, back + 0.06f}}, 5);
    } else {
      b.Paint(wardrobe.shirt).Lathe({{0.17f, -0.05f}, {0.24f, back}}, 3);
    }
    b.Place(pose.chest + spine * (b.closeUp ? 0.21f : 0.17f));
    b.closeUp ? Portrait() : Head();
    b.Place(kZero);
    return *this;
  }

  Sculptor& Arm(Vec3 shoulder, Vec3 elbow, Vec3 hand) {
    if (b.closeUp) {
      Sleeve(shoulder, elbow);
      Forearm(elbow, hand);
    } else if (b.fine) {
      b.Paint(wardrobe.shirt).Tube(shoulder, Lerp(elbow, hand, 0.08f), 0.075f, 0.062f, 3, false);
      b.Paint(wardrobe.skin).Tube(elbow, hand, 0.052f, 0.036f, 3, false);
    }
    return *this;
  }

  Sculptor& Sleeve(Vec3 shoulder, Vec3 elbow) {
    b.Paint(wardrobe.shirt);
    Drape({{elbow + (elbow - shoulder) * 0.16f, 0.03f},
           {elbow, 0.064f},
           {Lerp(elbow, shoulder, 0.4f), 0.076f},
           {Lerp(elbow, shoulder, 0.85f), 0.084f},
           {shoulder + (shoulder - elbow) * 0.06f, 0.077f},
           {shoulder + (shoulder - elbow) * 0.19f, 0.035f}},
          Round(7), 0.06f);
    return *this;
  }

  /// The shirt is full above the wrist, and gathered in a cuff.
  Sculptor& Forearm(Vec3 elbow, Vec3 hand) {
    const Vec3 wrist = Lerp(elbow, hand, 0.82f);
    b.Paint(wardrobe.shirt);
    Drape(
        {{wrist, 0.04f}, {Lerp(elbow, hand, 0.62f), 0.066f}, {elbow, 0.063f}, {elbow + (elbow - hand) * 0.12f, 0.03f}},
        Round(7), 0.09f);
    Hand(wrist, Normalize(hand - elbow));
    return *this;
  }

  Sculptor& Thigh(Vec3 hip, Vec3 knee) {
    b.Paint(wardrobe.trousers);
    if (b.closeUp)
      Drape({{knee - (hip - knee) * 0.12f, 0.05f},
             {knee, 0.086f},
             {Lerp(knee, hip, 0.5f), 0.1f},
             {hip, 0.108f},
             {hip + (hip - knee) * 0.15f, 0.075f}},
            Round(7), 0.045f);
    else
      b.Tube(hip, knee, 0.105f, 0.085f, 4, false);
    return *this;
  }

  /// Breeches to below the knee, a stocking and a shoe.
  Sculptor& Shin(Vec3 knee, Vec3 foot) {
    if (!b.closeUp) {
      b.Paint(Finishes::kDarkOak).Tube(knee, foot, 0.07f, 0.058f, 3, false);
      return *this;
    }
    const Vec3 ankle = foot + kUp * 0.07f;
    b.Paint(wardrobe.trousers);
    Drape({{Lerp(knee, foot, 0.4f), 0.076f}, {Lerp(knee, foot, 0.2f), 0.088f}, {knee, 0.083f}}, Round(7), 0.06f);
    b.Paint(Shaded(Finishes::kWhiteLead, 0.92f)).Tube(ankle, knee, 0.038f, 0.062f, Round(5), false);
    b.Paint(Finishes::kGloom).Sphere(foot + Vec3(0, 0.038f, 0.05f), {0.048f, 0.042f, 0.135f}, Round(6));
    b.Paint(Finishes::kGilt);
    b.Panel(foot + Vec3(0, 0.081f, 0.075f), kRight * 0.02f, {0, -0.005f, 0.014f}, kUp);
    return *this;
  }

  /// Tells the shader how a posed figure stirs: it sways the more the higher it is, and works with its hands. The whole
  /// part says whose time it keeps.
  Sculptor& Enliven(int beat = 0) {
    for (const Vec3& point : b.Draft().vertices) {
      const float aloft = std::clamp(point.y - 0.6f, 0.0f, 0.99f), away = Length(Vec2(point.x, point.z));
      b.Draft().uv2.emplace_back(aloft + float(beat), aloft > 0 ? Clamp01(4 * (away - 0.25f)) : 0);
    }
    return *this;
  }

  std::shared_ptr<Mesh> Build() { return b.Build(); }

private:
  int Round(int sides) const { return RoundToInt(float(sides) * roundness); }

  /// Cloth about a limb, in folds that are darker the deeper they are. The girths run upward.
  void Drape(const std::vector<Girth>& limb, int sides, float folds) {
    constexpr float kGloomInFolds = 2.2f;
    std::vector<Path> rings;
    std::vector<float> light;
    for (size_t i = 0; i < limb.size(); ++i) {
      const Vec3 along = limb[std::min(i + 1, limb.size() - 1)].at - limb[i > 0 ? i - 1 : 0].at;
      const Quat frame = FromToRotation(kUp, Normalize(along));
      rings.push_back(Trace(sides, [&](float t) {
        const float crease = folds * std::sin(6 * kPi * t + 2.3f * float(i));
        light.push_back(1 - kGloomInFolds * (folds - crease));
        return limb[i].at + frame * Euler(0, -360 * t, 0) * Vec3(0, 0, -limb[i].radius * (1 + crease));
      }));
    }
    const int first = b.VertexCount();
    b.Loft(rings);
    for (size_t i = 0; i < light.size(); ++i) b.Draft().colors[first + i] = Shaded(b.color, light[i]);
  }

  void DressTrunk(float back) {
    b.Paint(wardrobe.trousers).Lathe({{0.02f, -0.13f}, {0.155f, -0.07f}, {0.18f, 0.02f}}, Round(7));
    b.Paint(wardrobe.shirt);
    Drape({{kUp * 0.07f, 0.168f},
           {kUp * 0.17f, 0.186f},
           {kUp * 0.33f, 0.2f},
           {kUp * (back - 0.07f), 0.206f},
           {kUp * (back + 0.01f), 0.16f},
           {kUp * (back + 0.055f), 0.066f}},
          Round(10), 0.03f);
    Waistcoat(back);
    b.Paint(wardrobe.headgear);
    if (!wardrobe.skirt) b.Lathe({{0.2f, -0.05f}, {0.206f, -0.01f}, {0.2f, 0.07f}, {0.165f, 0.11f}}, Round(8));
    // A kerchief, knotted before the throat.
    b.Lathe({{0.115f, back + 0.005f}, {0.112f, back + 0.04f}, {0.07f, back + 0.075f}}, Round(7));
    for (const float side : {-1.0f, 1.0f})
      b.Panel({0.028f * side, back - 0.03f, 0.2f}, Vec3(0.02f, 0, 0), Vec3(-0.014f * side, 0.05f, -0.042f), kForward);
  }

  /// Open in front, where its edges lie against the shirt.
  void Waistcoat(float back) {
    const auto edge = [&](float up, float radius, float opening) {
      const int steps = Round(9) + 2;
      return Trace(steps, [&](float t) {
        const float along = Clamp01((t * float(steps) - 1) / float(steps - 2));
        const float inward = t == 0 || t == 1 ? 0.88f : 1;
        return Euler(0, Lerp(-opening, opening - 360, along), 0) * Vec3(0, up, radius * inward);
      });
    };
    b.Paint(Shaded(wardrobe.trousers, 0.72f));
    b.Loft({edge(0.03f, 0.213f, 38), edge(0.2f, 0.216f, 30), edge(back - 0.08f, 0.232f, 34),
            edge(back - 0.005f, 0.19f, 36), edge(back + 0.03f, 0.146f, 48)});
  }

  /// Half closed, with the thumb ahead.
  void Hand(Vec3 wrist, Vec3 along) {
    const Mat4 frame = std::exchange(b.transform, b.transform * Compose(wrist, FromToRotation(kUp, along)));
    b.Paint(wardrobe.skin).Sphere({-0.004f, 0.045f, 0}, {0.024f, 0.056f, 0.042f}, Round(5));
    for (int finger = 0; finger < 4; ++finger) {
      const float across = 0.03f - 0.02f * float(finger), length = finger == 0 ? 0.024f : 0.034f;
      b.Tube({0, 0.08f, across}, {-0.012f - 0.4f * length, 0.088f + length, across}, 0.013f, 0.01f, 3, false);
    }
    b.Tube({-0.004f, 0.035f, -0.036f}, {-0.022f, 0.088f, -0.05f}, 0.014f, 0.01f, 3, false);
    b.transform = frame;
  }

  void Sabre(Vec3 hand) {
    constexpr Color kSteel = Finish(Hex(0xD4DADF));
    b.Paint(kSteel).Tube(hand, hand + Vec3(-0.06f, 0.62f, 0.38f), 0.03f, 0.012f, 3, false);
  }

  void Skirt(Vec3 hip) {
    b.Paint(wardrobe.trousers);
    if (b.closeUp)
      Drape({{kUp * 0.03f, 0.37f},
             {kUp * 0.4f, 0.3f},
             {hip - kUp * 0.1f, 0.2f},
             {hip + kUp * 0.06f, 0.16f},
             {hip + kUp * 0.08f, 0.1f}},
            Round(15), 0.07f);
    else
      b.Tube(kUp * 0.03f, hip + kUp * 0.05f, wardrobe.skirt ? 0.38f : 0.15f, 0.16f, b.fine ? 6 : 3, false);
  }

  // Heads, about the middle between the ears.

  void Head() {
    if (!b.fine) {
      b.Paint(wardrobe.skin).Lathe({{0.08f, -0.15f}, {0.13f, 0.05f}}, 3);
      const bool shady = wardrobe.hat == Hat::straw || wardrobe.hat == Hat::tricorn;
      b.Paint(wardrobe.headgear).Lathe({{shady ? 0.27f : 0.15f, 0.05f}, {0, 0.17f}}, 3);
      return;
    }
    b.Paint(wardrobe.skin).Lathe({{0.06f, -0.13f}, {0.115f, 0.05f}}, 5);
    b.Paint(wardrobe.headgear).Lathe({{0.116f, 0.045f}, {0.09f, 0.125f}, {0, 0.155f}}, 5);
    if (wardrobe.hat == Hat::tricorn) b.Lathe({{0.15f, 0.045f}, {0.24f, 0.12f}, {0, 0.08f}}, 3);
    if (wardrobe.hat == Hat::straw) b.Lathe({{0.25f, 0.04f}, {0.1f, 0.075f}}, 6);
  }

  void Portrait() {
    b.Paint(wardrobe.skin).Grid(Round(10), Round(7), [](float u, float v) {
      const float up = -std::cos(kPi * v), out = v > 0 && v < 1 ? std::sin(kPi * v) : 0;
      return SkullAt({std::sin(2 * kPi * u) * out, up, -std::cos(2 * kPi * u) * out});
    });
    const Vec3 bridge = FaceAt({0, 0.036f}), nostrils = FaceAt({0, -0.032f});
    b.Tube({bridge - kForward * 0.004f, Lerp(bridge, nostrils, 0.45f) + kForward * 0.008f,
            Lerp(bridge, nostrils, 0.85f) + kForward * 0.017f, nostrils},
           0.008f, 0.0165f, Round(4));
    b.BothSides([&] {
      b.Paint(wardrobe.skin).Sphere({0.1f, -0.004f, 0}, {0.012f, 0.028f, 0.019f}, Round(6));
      Feature(Finishes::kWhiteLead, {0.036f, 0.013f}, {0.0165f, 0.0085f}, 0.002f);
      Feature(wardrobe.hair, {0.0355f, 0.013f}, {0.0075f, 0.0082f}, 0.003f);
      Feature(Finishes::kGloom, {0.0355f, 0.013f}, {0.0038f, 0.0042f}, 0.0036f);
      Feature(wardrobe.hair, {0.038f, 0.034f}, {0.021f, 0.0048f}, 0.004f);
    });
    Color lips = Shaded(wardrobe.skin, 0.78f);
    lips.y *= 0.8f;
    Feature(lips, {0, -0.0595f}, {0.024f, 0.0042f}, 0.003f);
    Feature(Shaded(lips, 1.12f), {0, -0.067f}, {0.019f, 0.005f}, 0.004f);

    // Thick enough for its flat sides to lie over the skull.
    b.Paint(wardrobe.hair).Sphere({0, -0.008f, -0.034f}, {0.113f, 0.112f, 0.106f}, Round(8));
    if (wardrobe.hat == Hat::kerchief) b.Sphere({0, -0.092f, 0.036f}, {0.068f, 0.05f, 0.068f}, Round(7));  // a beard
    if (wardrobe.hat == Hat::tricorn) b.Tube({0, -0.01f, -0.12f}, {0, -0.22f, -0.145f}, 0.024f, 0.01f, Round(4), false);
    PutOnHat();
  }

  /// A skull with a jaw, a chin and hollows for the eyes, in a direction from its middle.
  static Vec3 SkullAt(Vec3 way) {
    const float jaw = SmoothStep(0.1f, -0.95f, way.y), front = std::max(way.z, 0.0f);
    const float hollow = front * std::max(0.0f, 1 - std::abs(way.y - 0.12f) * 5) * std::min(1.0f, 3 * std::abs(way.x));
    return {way.x * 0.095f * (1 - 0.2f * jaw), way.y * 0.13f,
            way.z * 0.112f * (way.z < 0 ? 1 - 0.4f * jaw : 1) + front * (0.014f * jaw - 0.006f * hollow)};
  }

  /// The skin at a point of the face as seen from before it.
  static Vec3 FaceAt(Vec2 at) {
    const float up = at.y / 0.13f, across = at.x / (0.095f * (1 - 0.2f * SmoothStep(0.1f, -0.95f, up)));
    return SkullAt({across, up, std::sqrt(std::max(0.0f, 1 - up * up - across * across))});
  }

  /// An eye, a brow or a lip: it follows the face, so far off the skin.
  void Feature(Color paint, Vec2 middle, Vec2 reach, float off) {
    std::vector<Vec3> outline;
    const int corners = Round(4);
    for (int i = 0; i < corners; ++i) {
      const float turn = 2 * kPi * float(i) / float(corners);
      outline.push_back(FaceAt(middle + reach * Vec2(std::cos(turn), std::sin(turn))) + kForward * off);
    }
    b.Paint(paint).Polygon(outline);
  }

  void PutOnHat() {
    b.Paint(wardrobe.headgear);
    if (wardrobe.hat == Hat::bonnet) {
      b.Sphere({0, 0.045f, -0.012f}, {0.125f, 0.112f, 0.121f}, Round(9));
      return;
    }
    // Its hem is turned in, so that nobody looks between it and the temples.
    b.Lathe({{0.08f, 0.052f}, {0.12f, 0.045f}, {0.116f, 0.09f}, {0.094f, 0.127f}, {0.055f, 0.15f}, {0, 0.158f}},
            Round(8));
    if (wardrobe.hat == Hat::tricorn) Brim();
    if (wardrobe.hat == Hat::straw) b.Lathe({{0.11f, 0.045f}, {0.24f, 0.035f}, {0.24f, 0.045f}, {0.11f, 0.065f}}, 12);
    if (wardrobe.hat != Hat::kerchief) return;
    b.Sphere({0, 0.05f, -0.12f}, Vec3(0.026f), 5);  // its knot
    b.Tube({0, 0.05f, -0.12f}, {0.03f, -0.05f, -0.16f}, 0.01f, 0.03f, 3, false);
  }

  /// Turned up on three sides, with a corner to the front.
  void Brim() {
    const auto edge = [this](float out) {
      return Trace(Round(18), [&](float t) {
        const float corner = 0.5f + 0.5f * std::cos(6 * kPi * t);
        return Euler(0, 360 * t, 0) *
               Vec3(0, 0.055f + out * (0.085f - 0.06f * corner), 0.112f + out * (0.03f + 0.05f * corner));
      });
    };
    b.Loft({edge(0), edge(1)}).Loft({edge(1), edge(0)});
  }

  const Wardrobe wardrobe;
  const float roundness;
  Joinery b;
};

/// Within so many metres the finer one is seen.
void Refine(std::shared_ptr<Mesh>& figure, float metres, const std::shared_ptr<Mesh>& finer) {
  finer->coarse = std::exchange(figure, finer);
  finer->coarseDistance = metres;
}

std::shared_ptr<Mesh> Posed(const Pose& pose) {
  const Wardrobe clothes{.hat = pose.hat};
  // His shadow is cast by what he is from far away, and is to begin at his feet.
  std::shared_ptr<Mesh> figure =
      MeshBuilder().Paint(clothes.shirt).Tube(kZero, pose.chest + kUp * 0.25f, 0.2f, 0.16f, 3, false).Build();
  const auto sculpt = [&](Detail detail, float roundness) {
    return Sculptor(detail, clothes, roundness).Figure(pose).Enliven().Build();
  };
  Refine(figure, Joinery::kCoarseBeyondMetres, sculpt(Detail::fine, 1));
  Refine(figure, kPortraitWithinMetres, sculpt(Detail::closeUp, 1));
  Refine(figure, kShipmateWithinMetres, sculpt(Detail::closeUp, kShipmateRoundness));
  return figure;
}

const MeshGenerator sailor("sailor", [](std::string_view part) -> std::shared_ptr<Mesh> {
  for (const Pose& pose : kPoses)
    if (pose.name == part) return Posed(pose);
  // The joints of the one who walks are at the origin.
  Sculptor limb(Detail::closeUp, {.hat = Hat::tricorn}, 1.5f);
  if (part == "trunk") return limb.Trunk(kStanding).Build();
  if (part == "sleeve") return limb.Sleeve(kZero, {0.05f, -0.28f, 0}).Build();
  if (part == "forearm") return limb.Forearm(kZero, {0, -0.29f, 0.02f}).Build();
  if (part == "thigh") return limb.Thigh(kZero, {0, -0.44f, 0.001f}).Build();
  if (part == "shin") return limb.Shin(kZero, {0, -0.46f, 0.001f}).Build();
  return nullptr;
});

// Townsfolk.

constexpr uint32_t kSkins[] = {0xD9A57C, 0x8A5A3A, 0xC98F66, 0x5E3B26, 0xE0B08C};
constexpr uint32_t kShirts[] = {0xF0E8D8, 0xE6DCC0, 0xA8362C, 0x8FA6B8, 0xF4EEE0, 0xC9A25A};
constexpr uint32_t kCloths[] = {0x2F5584, 0x6B4A32, 0xA8362C, 0x47704A, 0xD9A441, 0x4A3B52, 0xCFC4A6};

template <size_t N>
Color Draw(const uint32_t (&colours)[N], RandomStream& random) {
  return Finish(Hex(colours[size_t(random.Range(0, int(N)))]));
}

Wardrobe DressTownsman(RandomStream& random) {
  Wardrobe clothes;
  clothes.skirt = random.Value() < 0.4f;
  clothes.skin = Draw(kSkins, random);
  clothes.shirt = Draw(kShirts, random);
  clothes.trousers = Draw(kCloths, random);
  const float luck = random.Value();
  clothes.hat = clothes.skirt ? (luck < 0.6f ? Hat::bonnet : Hat::straw)
                : luck < 0.4f ? Hat::tricorn
                : luck < 0.8f ? Hat::straw
                              : Hat::kerchief;
  clothes.headgear = clothes.hat == Hat::tricorn ? Finish(Hex(0x2A2624))
                     : clothes.hat == Hat::straw ? Finish(Hex(0xDDBF7C))
                                                 : Finish(Hex(0xF2E6C6));
  return clothes;
}

/// How much of the street lamps' light falls on a point. The nearest stands at `lamp`, and others beside it along x.
float Lamplight(Vec3 point, Vec3 normal, Vec2 lamp) {
  constexpr float kBetweenLamps = 30, kLampHeight = 4.3f, kReachMetres = 15, kGlimmer = 0.16f, kBrightness = 1.8f;
  float light = kGlimmer;
  for (const float along : {-kBetweenLamps, 0.0f, kBetweenLamps}) {
    const Vec3 way = Vec3(lamp.x + along, kLampHeight, lamp.y) - point;
    const float nearness = std::max(0.0f, 1 - Square(Length(way) / kReachMetres));
    light += kBrightness * Square(nearness) * std::max(0.0f, 0.3f + 0.7f * Dot(normal, Normalize(way)));
  }
  return light;
}

/// Their clothes have no pattern, so that the place on it is free for the light on them.
void Illuminate(Mesh& people, Vec2 lamp) {
  for (size_t i = 0; i < people.uv.size(); ++i)
    people.uv[i] = Vec2(Lamplight(people.vertices[i], people.normals[i], lamp), 0);
}

/// The shade that people stand in, for a material of its own.
void AddShades(MeshBuilder& crowd, const std::vector<Vec3>& places) {
  crowd.submesh = 1;
  for (const Vec3& foot : places) {
    const Vec3 middle = foot + kUp * 0.03f, along = kRight * 0.8f, across = kForward * 0.8f;
    crowd.Paint(kWhite).Quad(middle - along - across, middle - along + across, middle + along + across,
                             middle + along - across);
  }
}

std::shared_ptr<Mesh> Crowd(Detail detail, float roundness, int count, Vec2 reach, int seed, Vec2 lamp) {
  constexpr float kTalkingMetres = 1.2f;
  RandomStream random(seed);
  MeshBuilder crowd;
  std::vector<Vec3> places;
  Vec3 place;
  float heading = 0;
  const auto ahead = [&] { return place + Euler(0, heading, 0) * kForward * kTalkingMetres; };
  for (int i = 0; i < count; ++i) {
    if (i % 3 == 1) {  // He talks with the last one.
      place = ahead();
      heading += 180;
    } else {
      place.x = random.Range(-reach.x, reach.x);
      place.z = random.Range(-reach.y, reach.y);
      heading = random.Range(0.0f, 360.0f);
      if (std::abs(ahead().x) > reach.x || std::abs(ahead().z) > reach.y) heading += 180;
    }
    places.push_back(place);
    const Pose& pose = kAtLeisure[random.Range(0, int(std::size(kAtLeisure)))];
    const Wardrobe clothes = DressTownsman(random);
    crowd.Append(*Sculptor(detail, clothes, roundness).Figure(pose).Enliven(i).Build(),
                 Compose(place, Euler(0, heading, 0), Vec3(1.05f)));
  }
  Illuminate(crowd.Draft(), lamp);
  if (detail == Detail::closeUp) AddShades(crowd, places);
  return crowd.Build();
}

/// "townsfolk COUNT REACH-ALONG REACH-ACROSS SEED LAMP-ALONG LAMP-ACROSS".
const MeshGenerator townsfolk("townsfolk", [](std::string_view arguments) {
  constexpr float kSpecksBeyondMetres = 50, kAmongThemMetres = 14;
  std::array<float, 6> plan{};
  Reflection::ReadList(plan, arguments, nullptr);
  const auto gather = [&](Detail detail, float roundness) {
    return Crowd(detail, roundness, int(plan[0]), {plan[1], plan[2]}, int(plan[3]), {plan[4], plan[5]});
  };
  std::shared_ptr<Mesh> crowd = gather(Detail::coarse, 1);
  Refine(crowd, kSpecksBeyondMetres, gather(Detail::fine, 1));
  Refine(crowd, kPortraitWithinMetres, gather(Detail::closeUp, 1));
  Refine(crowd, kAmongThemMetres, gather(Detail::closeUp, kShipmateRoundness));
  return crowd;
});

}  // namespace
