/*
 * Plants a small island a few frames after the start and then keeps its flat pictures facing the
 * camera by rewriting their vertices. Generate scatters the palms, sorts them and builds the mesh;
 * from then on Update chooses between a cheap turn and a full rebuild. GenerateMesh writes indices
 * and texture corners in the order of the palms, and UpdateMesh adds vertices in that same order.
 * Whoever reorders the palms must therefore call GenerateMesh, not just UpdateMesh.
 */
#include "world/palms/PalmGenerator_noshadow.h"

#include "engine/render/Renderer.h"
#include "sea/camera/CameraMovement.h"
#include "world/meshes/Tangents.h"
#include "world/palms/Climate.h"
#include "world/palms/PalmScatter.h"

COMPONENT(PalmGenerator_noshadow, FIELDS(scaleMin, scaleMax, spread), MESSAGES(Generate));

namespace {

constexpr int kKinds = 6;
/// Just short of the next picture in the atlas.
constexpr float kPictureHeight = 0.97f;
/// The first kinds are whole groves, squeezed to fit their pictures. Their feet hang down to both sides of a rise.
constexpr int kGroves = 2;
// A grove of size 10 is 7.5 high, 12 wide and sunk by 1.2, where a palm of that size is 10 high
// and 6.7 wide.
constexpr Vec2 kGroveSize{1.8f, 0.75f};
constexpr float kGroveDepth = 0.12f;
constexpr float kCheckSeconds = 0.15f;
constexpr float kTurnTravel = 20, kSortTravel = 100;  // Metres.

}  // namespace

Task PalmGenerator_noshadow::StartYielded() {
  co_await Frames(kFramesBeforePalms);
  Generate();
}

void PalmGenerator_noshadow::Generate() {
  Object* island = object->Parent();
  if (!island) return;
  const Bounds bounds = island->Require<Renderer>().WorldBounds();
  palms.clear();
  // Detached, unturned and at unit scale, the object differs from the world by its position alone,
  // so subtracting that turns a hit into a foot.
  object->SetParent(nullptr);
  object->SetRotation(kNoRotation);
  object->SetLocalScale(kOne);

  const PalmGround ground{.spread = spread, .leastLevelness = 0.95f, .treeLine = 60};
  // With takesFrames left false the scatter finishes at once, so the sorting below already has the
  // whole list.
  StartTask(ScatterPalms(bounds, ground, [this](const RayHit& ground) {
    Palm& palm = palms.emplace_back();
    palm.foot = ground.point - object->Position();
    palm.size = Random::Range(scaleMin, scaleMax);
    palm.kind = Random::Range(0, kKinds);
  }));
  Climate::ChooseTrees(object->Require<Renderer>());
  Sort();
  GenerateMesh();
  ready = true;
  // The open world takes its islands away again, and their trees must go with them.
  object->SetParent(island);
}

void PalmGenerator_noshadow::Sort() {
  const Vec3 eye = PalmViewpoint() - object->Position();
  for (Palm& palm : palms) palm.palmDist = Distance(palm.foot, eye);
  std::ranges::stable_sort(palms, std::greater(), &Palm::palmDist);
}

Mesh& PalmGenerator_noshadow::Foliage() {
  std::shared_ptr<Mesh>& mesh = object->Require<Renderer>().mesh;
  if (!mesh) mesh = std::make_shared<Mesh>();
  return *mesh;
}

void PalmGenerator_noshadow::GenerateMesh() {
  Mesh& mesh = Foliage();
  mesh.Clear();
  for (const Palm& palm : palms) {
    // The palm's texture corners are added after its indices, so the size of uv is still its first
    // vertex: 0 for the first palm, 4 for the second.
    for (const int corner : {0, 3, 1, 0, 2, 3}) mesh.Triangles().push_back(int(mesh.uv.size()) + corner);
    for (const Vec2& corner : PalmPictureUv(palm.kind, kPictureHeight)) mesh.uv.push_back(corner);
  }
  UpdateMesh();
}

void PalmGenerator_noshadow::UpdateMesh() {
  Mesh& mesh = Foliage();
  mesh.vertices.clear();
  const Vec3 eye = lastCamPos - object->Position();
  for (const Palm& palm : palms) {
    const bool isGrove = palm.kind < kGroves;
    const Vec2 size = (isGrove ? kGroveSize : Vec2(1)) * palm.size;
    const Vec3 foot = palm.foot - kUp * (isGrove ? kGroveDepth * palm.size : 0), top = foot + kUp * size.y;
    // The cross product with the vertical is level and square to the line of sight, so pictures
    // turn but never tilt.
    const Vec3 side = Normalize(Cross(foot - eye, kUp)) * (size.x / 3);
    mesh.vertices.insert(mesh.vertices.end(), {foot + side, foot - side, top + side, top - side});
  }
  mesh.RecalculateNormals();
  SolveTangents(mesh);
  mesh.Apply();
}

void PalmGenerator_noshadow::Update() {
  if (!ready || !CameraMovement::t || Time::Now() < time) return;
  if (DistanceSquared(PalmViewpoint(), lastCamPos) <= Square(kTurnTravel)) return;
  time = Time::Now() + kCheckSeconds;
  lastCamPos = PalmViewpoint();
  // A camera 60 m from the last turn but 90 m from the last sort gets a turn only. The rebuild
  // below also reads lastCamPos, through UpdateMesh, so that is set first.
  if (DistanceSquared(lastCamPos, lastSortPos) <= Square(kSortTravel)) return UpdateMesh();
  Sort();
  GenerateMesh();
  lastSortPos = lastCamPos;
}
