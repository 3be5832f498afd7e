/*
 * Draws a ship's ropes as two meshes: standing ropes are built once in `RegisterEnd`, running ones
 * in each `LateUpdate` in which they are shown. Callers go from `RegisterStart` through `AddRope`
 * to `RegisterEnd`, and `isReady` holds `LateUpdate` back in between.
 */
#include "ships/rigging/RopesBuilder.h"

#include "engine/render/Renderer.h"
#include "frame/components/SceneHelpers.h"
#include "sea/camera/CameraMovement.h"
#include "ships/rigging/RigElement.h"
#include "ui/settings/MUI_data.h"

COMPONENT(RopesBuilder, FIELDS(ropePrefab));

namespace {

// A quality of 0.4 shows the standing ropes but not the running ones.
constexpr float kStandingAboveQuality = 0.25f;
constexpr float kRunningAboveQuality = 0.5f;

/// Two ribbons at right angles. The normals point across them, for the shader to widen distant ropes.
void AddRibbons(Mesh& mesh, Vec3 from, Vec3 to, float width) {
  const Vec3 along = from - to;
  Vec3 a = Normalize(Cross(along, kRight));
  // A rope parallel to `kRight` gives a zero cross product, so another axis is used to find a
  // direction across it.
  if (a == kZero) a = Normalize(Cross(along, -kForward));
  const Vec3 b = Normalize(Cross(a, along));
  const float length = Length(along);
  const int first = int(mesh.vertices.size());
  // Corners 0 to 2 lie at `from` and 3 to 5 at `to`. Both ribbons share the edge from 0 to 3.
  mesh.vertices.insert(mesh.vertices.end(),
                       {from, from + a * width, from + b * width, to, to + a * width, to + b * width});
  mesh.normals.insert(mesh.normals.end(), {a, a, b, a, a, b});
  // The first coordinate is the rope's length, so the texture repeats along it instead of
  // stretching.
  mesh.uv.insert(mesh.uv.end(), {{0, 0}, {0, 1}, {0, 1}, {length, 0}, {length, 1}, {length, 1}});
  std::vector<int>& triangles = mesh.Triangles();
  for (const int corner : {0, 1, 4, 0, 4, 3, 0, 3, 2, 2, 3, 5}) triangles.push_back(first + corner);
}

float GirthAt(const Object& hook) {
  const RigElement* spar = hook.Parent() ? hook.Parent()->Get<RigElement>() : nullptr;
  return spar ? spar->girth : 0;
}

/// Hooks lie on the axis of a mast, but a rope ends where it meets the wood.
Vec3 MadeFast(const Object& hook, float girth, const Object& other) {
  // Height is ignored, so the end moves only sideways. With girth 0.5 and the other hook 3 and 4
  // away along x and z, it moves 0.3 and 0.4.
  return hook.Position() + Normalize(WithY(other.Position() - hook.Position(), 0)) * girth;
}

}  // namespace

Renderer* RopesBuilder::CreateRopeObject() {
  Object* ropes = ropePrefab->Clone(object->Position(), kNoRotation, object);
  ropes->name = "x";
  Renderer& renderer = ropes->Require<Renderer>();
  renderer.mesh = std::make_shared<Mesh>();
  return &renderer;
}

// May be called again: the lists are emptied, while the two rope objects are kept and reused.
void RopesBuilder::RegisterStart() {
  isReady = false;
  if (!readyRopesDynamic) readyRopesDynamic = CreateRopeObject();
  if (!readyRopesStatic) readyRopesStatic = CreateRopeObject();
  ropesStatic.clear();
  ropesDynamic.clear();
}

void RopesBuilder::AddRope(Object& from, Object& to, float width, bool dynamic) {
  // A rope from a hook to itself has no length and so no direction.
  if (&from == &to) return;
  for (const Object* hook : {&from, &to}) HideMarker(hook);
  (dynamic ? ropesDynamic : ropesStatic).push_back({&from, &to, width, GirthAt(from), GirthAt(to)});
}

void RopesBuilder::RegisterEnd() {
  isReady = true;
  Compute(ropesStatic, *readyRopesStatic);
}

void RopesBuilder::Compute(const std::vector<Rope>& ropes, Renderer& target) const {
  if (ropes.empty()) return;
  Mesh& mesh = *target.mesh;
  mesh.Clear();
  const Vec3 pivot = object->Position();
  for (const Rope& rope : ropes)
    if (rope.fromT && rope.toT)
      AddRibbons(mesh, MadeFast(*rope.fromT, rope.fromGirth, *rope.toT) - pivot,
                 MadeFast(*rope.toT, rope.toGirth, *rope.fromT) - pivot, rope.width);
  mesh.Apply();
  // The vertices are offsets along the world's axes, so the object must be unrotated when they are
  // put in, whatever way the ship is heading.
  target.object->SetRotation(kNoRotation);
}

void RopesBuilder::LateUpdate() {
  if (!isReady) return;
  // Beyond the LOD distance the quality counts as 0, which hides both meshes.
  const float quality = CameraMovement::LOD(object->Position()) ? 0 : MUI_data::GetFloat(eSlider::graphicsQuality);
  readyRopesStatic->Enable(quality > kStandingAboveQuality);
  readyRopesDynamic->Enable(quality > kRunningAboveQuality);
  // Hidden running ropes are not computed, which saves rebuilding the mesh each frame.
  if (quality > kRunningAboveQuality) Compute(ropesDynamic, *readyRopesDynamic);
}
