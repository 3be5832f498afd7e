// "sailor" and a pose, or one limb of the sailor who walks.
#include "models/figures/Sculptor.h"

namespace {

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

std::shared_ptr<Mesh> Posed(const Pose& pose) {
  constexpr float kShipmateWithinMetres = 6;
  const Wardrobe clothes{.hat = pose.hat};
  // His shadow is cast by what he is from far away, and is to begin at his feet.
  std::shared_ptr<Mesh> figure =
      MeshBuilder().Paint(clothes.shirt).Tube(kZero, pose.chest + kUp * 0.25f, 0.2f, 0.16f, 3, false).Build();
  const auto sculpt = [&](Detail detail, float roundness) {
    return Sculptor(detail, clothes, roundness).Figure(pose).Enliven().Build();
  };
  figure = Joinery::Link(sculpt(Detail::fine, 1), Joinery::kCoarseBeyondMetres, figure);
  figure = Joinery::Link(sculpt(Detail::closeUp, 1), Sculptor::kPortraitWithinMetres, figure);
  return Joinery::Link(sculpt(Detail::closeUp, Sculptor::kShipmateRoundness), kShipmateWithinMetres, figure);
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

}  // namespace
