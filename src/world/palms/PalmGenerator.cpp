#include "world/palms/PalmGenerator.h"

#include <numeric>

#include "engine/render/Renderer.h"
#include "sea/camera/CameraMovement.h"
#include "ui/settings/MUI_data.h"
#include "world/palms/Climate.h"
#include "world/palms/PalmScatter.h"
#include "world/palms/Undergrowth.h"

COMPONENT(PalmGenerator, FIELDS(scaleMin, scaleMax, generateOnStart), MESSAGES(Generate));

namespace {

/// The share of its cell's height that each picture fills.
constexpr float uvy[] = {0.95f, 0.70f, 0.88f, 0.99f, 0.99f};
// The shader reads alpha as the side to which it pushes a corner, and red as the picture's width.
constexpr Color colRight{1, 1, 1, 1}, colCenter{1, 1, 1, 0.5f}, colLeft{1, 1, 1, 0};

constexpr int kForestKinds = 2, kKinds = 5;  // The rest are palms.
constexpr float kForestScale = 1.3f;
constexpr float kCheckSeconds = 0.2f;

// In metres.
constexpr float kForestFrom = 20, kPalmsUpTo = 35;
constexpr float kSight = 2000;
constexpr float kLeastResortTravel = 200, kMostResortTravel = 350;
constexpr float kShadowLift = 0.7f;
/// Where the leaves of a grove reach down to the ground, from its middle; and how deep it stands on a level ridge. Both
/// are shares of its size.
constexpr float kGroveReach = 0.55f, kGroveDepth = 0.1f;

}  // namespace

Task PalmGenerator::StartYielded() {
  co_await Frames(kFramesBeforePalms);
  if (generateOnStart) Generate();
}

void PalmGenerator::Generate() {
  planting.Stop();
  planting = StartTask(PlantIsland());
}

Task PalmGenerator::PlantIsland() {
  ready = false;
  Object* island = object->Parent();
  object->SetParent(nullptr);
  object->SetRotation(kNoRotation);
  object->SetLocalScale(kOne);
  // Fixed to the world, so that the old trees stand still while the land is cut anew beneath them.
  object->SetPosition(WithY(CameraMovement::worldOffset, island->Position().y));
  object->SetParent(island);

  spread = Lerp(35, 20, MUI_data::GetFloat(eSlider::graphicsQuality));
  palmPos.clear();
  palmNormal.clear();
  palmSI.clear();
  const PalmGround ground{.spread = spread,
                          .leastLevelness = 0.91f,
                          .treeLine = 120,
                          .hurryOverSea = true,
                          .takesFrames = !generateOnStart};
  co_await ScatterPalms(island->Require<Renderer>().WorldBounds(), ground, [this](const RayHit& hit) { Plant(hit); });

  palmShow.assign(palmPos.size(), false);
  for (Renderer* pictures : object->GetAllInChildren<Renderer>()) Climate::ChooseTrees(*pictures);
  ready = true;
  Sort();
  GenerateMesh();
}

void PalmGenerator::Plant(const RayHit& ground) {
  const Vec3 foot = ground.point - object->Position();
  const bool lowland = foot.y < kForestFrom;
  const bool upland = foot.y > kPalmsUpTo;
  const float size = Random::Range(scaleMin, scaleMax) * (upland ? kForestScale : 1);
  const int kind = Random::Range(lowland ? kForestKinds : 0, upland ? kForestKinds : kKinds);
  palmPos.push_back(foot);
  palmNormal.push_back(ground.normal);
  palmSI.emplace_back(size, kind);
}

bool PalmGenerator::IsShownAtRank(int rank) {
  if (rank < 150) return true;
  if (rank < 300) return rank % 3 != 2;
  return rank % (rank < 800 ? 2 : rank < 1300 ? 3 : 5) == 0;
}

void PalmGenerator::Sort() {
  const Vec3 eye = PalmViewpoint() - object->Position();
  std::vector<float> keys;
  for (const Vec3& foot : palmPos) keys.push_back(DistanceSquared(foot, eye));
  tooFar = std::ranges::none_of(keys, [](float key) { return key < Square(kSight); });
  if (tooFar) return;

  palmSortedIdx.resize(keys.size());
  std::iota(palmSortedIdx.begin(), palmSortedIdx.end(), 0);
  std::ranges::stable_sort(palmSortedIdx, [&keys](int a, int b) { return keys[a] < keys[b]; });
  updateSortDistanceSqr = Clamp(keys[palmSortedIdx[0]] * 4, Square(kLeastResortTravel), Square(kMostResortTravel));

  showNum = 0;
  for (int rank = 0; const int palm : palmSortedIdx) {
    palmShow[palm] = IsShownAtRank(rank++);
    showNum += palmShow[palm];
  }
}

void PalmGenerator::GenerateMesh() {
  auto& renderer = object->Require<Renderer>();
  renderer.Enable(!tooFar);
  if (tooFar) return;

  if (!renderer.mesh) renderer.mesh = std::make_shared<Mesh>();
  Mesh& mesh = *renderer.mesh;
  mesh.Clear();
  for (auto palm = palmSortedIdx.rbegin(); palm != palmSortedIdx.rend(); ++palm)
    if (palmShow[*palm]) AddPalm(mesh, *palm);
  mesh.RecalculateNormals();
  mesh.Apply();
  object->SetRotation(kNoRotation);
  if (auto* undergrowth = object->GetInChildren<Undergrowth>()) undergrowth->Cover(*this);
}

/// A grove is so broad that it would hang in the air to one side, if it stood on a slope as a palm does.
float PalmGenerator::SinkOf(int palm) const {
  if (palmSI[palm].y >= kForestKinds) return 0;
  const Vec3 normal = palmNormal[palm];
  const float fall = Length(WithY(normal, 0)) / normal.y;
  return palmSI[palm].x * (kGroveDepth + kGroveReach * fall);
}

void PalmGenerator::AddPalm(Mesh& mesh, int palm) const {
  const Vec3 ground = palmPos[palm], foot = ground - kUp * SinkOf(palm);
  const float size = palmSI[palm].x;
  const int kind = int(palmSI[palm].y), first = int(mesh.vertices.size());

  const Vec3 sliver = kRight * 0.1f, top = foot + kUp * (size * uvy[kind]);
  mesh.vertices.insert(mesh.vertices.end(), {foot + sliver, foot - sliver, top + sliver, top - sliver});
  for (const Vec2& corner : PalmPictureUv(kind, uvy[kind])) mesh.uv.push_back(corner);
  for (Color side : {colRight, colLeft, colRight, colLeft}) {
    side.r = 0.66f * size;
    mesh.colors.push_back(side);
  }

  const Vec3 centre = ground + kUp * kShadowLift;
  const Vec3 along = Cross(kRight, palmNormal[palm]) * (0.7f * size);
  const Vec3 across = Cross(kForward, palmNormal[palm]) * (0.7f * size);
  mesh.vertices.insert(mesh.vertices.end(), {centre + across, centre + along, centre - across, centre - along});
  mesh.uv.insert(mesh.uv.end(), {{0.75f, 0.75f}, {1, 0.75f}, {1, 1}, {0.75f, 1}});
  mesh.colors.insert(mesh.colors.end(), 4, colCenter);

  std::vector<int>& indices = mesh.Triangles();
  for (const int corner : {0, 3, 1, 0, 2, 3, 4, 5, 7, 5, 6, 7}) indices.push_back(first + corner);
}

void PalmGenerator::Update() {
  if (!ready || Time::Now() < time) return;
  time = Time::Now() + kCheckSeconds;
  // A shift of the world is no travel.
  lastSortPos += object->Position() - lastMyPos;
  lastMyPos = object->Position();

  if (DistanceSquared(PalmViewpoint(), lastSortPos) <= updateSortDistanceSqr) return;
  Sort();
  GenerateMesh();
  lastSortPos = PalmViewpoint();
}
