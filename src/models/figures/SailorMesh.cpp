// Sailor figures, a hundred triangles each: "sailor" and a pose, or one limb of the figure that walks.
#include "models/ships/Joinery.h"

namespace {

/// Where the joints of a figure's right side are; it faces z with its feet at the origin.
struct Pose {
  std::string_view name;
  Vec3 hip, chest, elbow, hand;
  float stride;  ///< How far the left foot is ahead of the right.
  bool rammer;
};

constexpr Pose kPoses[] = {
    {"haul", {0, 0.78f, -0.1f}, {0, 1.27f, 0.16f}, {0.27f, 1, 0.26f}, {0.1f, 0.85f, 0.5f}, 0.6f, false},
    {"ram", {0, 0.86f, 0}, {0, 1.4f, 0.07f}, {0.29f, 1.12f, 0.13f}, {0.1f, 1.12f, 0.36f}, 0.35f, true},
    {"helm", {0, 0.9f, 0}, {0, 1.44f, 0.02f}, {0.3f, 1.2f, 0.16f}, {0.36f, 1.36f, 0.44f}, 0.1f, false},
    {"stand", {0, 0.9f, 0}, {0, 1.44f, 0}, {0.33f, 1.15f, -0.04f}, {0.2f, 0.92f, 0.06f}, 0.12f, false},
};
constexpr const Pose& kStanding = kPoses[3];

void Trunk(Joinery& b, const Pose& pose) {
  const Vec3 sash = Lerp(pose.hip, pose.chest, 0.22f), head = pose.chest + Normalize(pose.chest - pose.hip) * 0.17f;
  b.Paint(Finish(Coat::headgear)).Tube(pose.hip - kUp * 0.03f, sash, 0.18f, 0.165f, 5, false);
  b.Paint(Finish(Coat::shirt)).Tube(sash, pose.chest, 0.16f, 0.21f, 5, false);
  b.Tube(pose.chest, head - kUp * 0.09f, 0.21f, 0.04f, 5, false);
  b.Place(head).Paint(Finish(Coat::skin)).Lathe({{0.05f, -0.12f}, {0.115f, -0.02f}, {0.115f, 0.06f}}, 5);
  b.Paint(Finish(Coat::headgear)).Lathe({{0.15f, 0.05f}, {0, 0.19f}}, 5).Place(kZero);
}

void Arm(Joinery& b, Vec3 shoulder, Vec3 elbow, Vec3 hand) {
  b.Paint(Finish(Coat::shirt)).Tube(shoulder, elbow, 0.08f, 0.065f, 3, false);
  b.Paint(Finish(Coat::skin)).Tube(elbow, hand, 0.058f, 0.045f, 3, false);
}

void Leg(Joinery& b, Vec3 hip, Vec3 foot) {
  const Vec3 shin = Lerp(hip, foot, 0.66f) + kForward * 0.05f;
  b.Paint(Finish(Coat::trousers)).Tube(hip, shin, 0.115f, 0.1f, 4, false);
  b.Paint(Finishes::kDarkOak).Tube(shin, foot, 0.065f, 0.075f, 3, false);
}

void Figure(Joinery& b, const Pose& pose) {
  if (!b.fine) {
    b.Paint(Finish(Coat::shirt)).Tube(kUp * 0.5f, pose.chest + kUp * 0.25f, 0.25f, 0.15f, 3, false);
    return;
  }
  Trunk(b, pose);
  b.BothSides([&] { Arm(b, pose.chest + Vec3(0.19f, -0.04f, 0), pose.elbow, pose.hand); });
  for (const float side : {-1.0f, 1.0f}) Leg(b, pose.hip + kRight * 0.09f * side, Vec3(0.16f, 0, -pose.stride / 2) * side);
  if (pose.rammer) b.Paint(Finishes::kPine).Tube({0, 0.1f, 0.5f}, {0, 2, 0.26f}, 0.025f, 0.04f, 3, false);
}

const MeshGenerator sailor("sailor", [](std::string_view part) -> std::shared_ptr<Mesh> {
  for (const Pose& pose : kPoses)
    if (pose.name == part) return Joinery::Make([&](Joinery& b) { Figure(b, pose); });
  Joinery b;
  if (part == "trunk")
    Trunk(b, kStanding);
  else if (part == "arm")
    Arm(b, kZero, {0.07f, -0.29f, 0}, {0.07f, -0.56f, 0.1f});
  else if (part == "leg")
    Leg(b, kZero, -kStanding.hip);
  else
    return nullptr;
  return b.Build();
});

}  // namespace
