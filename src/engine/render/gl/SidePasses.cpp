#include "engine/render/gl/SidePasses.h"

#include <bit>

#include <glm/gtc/matrix_access.hpp>

#include "engine/core/Time.h"
#include "engine/render/SunShadows.h"
#include "engine/render/WaterMirror.h"
#include "engine/render/gl/GpuTexture.h"

namespace {

constexpr PropertyName kStillCaster = "_StillCaster", kMovingCaster = "_MovingCaster", kMirrored = "_Mirrored";

constexpr int kStillMapSize = 1536;
constexpr float kStillHeight = 140, kMovingHeight = 60;
/// The share of its reach that the camera may travel before the still map follows.
constexpr float kStillSlack = 0.25f;
/// A software rasteriser draws the moving casters as they look from so many times the map's reach. Its texels are no
/// finer.
constexpr float kCasterDetailDistance = 2.9f;
/// How far ahead of the camera the moving map lies, as a share of its reach.
constexpr float kMovingLead = 0.8f;
/// As a share of its distance, which counts as no less than the mirror's `detailDistance`. Anything smaller is lost in
/// the ripples, but a ship's sails must not be.
constexpr float kLeastMirroredSize = 0.015f;

// A software rasteriser makes a picture serve for so many frames, and draws the two by turns.
constexpr int kMovingShadowFrames = 2, kMirrorFrames = 4;
/// A camera that moves this far between two pictures has jumped, or the world has been shifted.
constexpr float kCutMetres = 20;

Vec3 SunForShadows(const View& view, float lowestDegrees) {
  const Vec4* own = view.properties.FindValue("_SunDir");
  const Vec3 sun = own ? *own : Graphics::globals.GetVector("_SunDir");
  const float height = Clamp(std::asin(-sun.y) * kRadToDeg, lowestDegrees, 89.0f);
  return Euler(height, std::atan2(sun.x, sun.z) * kRadToDeg, 0) * kForward;
}

uint64_t Digest(Vec3 point, uint64_t seed) {
  for (int axis = 0; axis < 3; ++axis)
    seed = std::rotl((seed ^ std::bit_cast<uint32_t>(point[axis])) * 0x9E3779B97F4A7C15, 29);
  return seed;
}

/// Changes when a still caster comes, goes, moves or is rebuilt, and is 0 without any.
uint64_t DigestOfStillCasters() {
  uint64_t digest = 0;
  for (const Renderer* renderer : Renderer::All()) {
    const Material* material = renderer->SharedMaterial().get();
    if (!renderer->mesh || !material || material->GetFloat(kStillCaster) == 0) continue;
    digest += Digest(renderer->WorldBounds().Center(), renderer->mesh->vertices.size());
  }
  return digest;
}

void DrawOnly(PropertyName property, View view, std::optional<Color> background, DrawList& list) {
  view.only = property;
  Painter painter(view);
  painter.Clear(background, true);
  list.Draw(view, painter);
  GpuTexture::AwaitDrawing();
}

}  // namespace

void SidePasses::Draw(View& view, DrawList& list) {
  if (const SunShadows* shadows = SunShadows::enabled) {
    const Vec3 sun = SunForShadows(view, shadows->lowestSun);
    DrawStillShadows(*shadows, sun, view, list);
    DrawMovingShadows(*shadows, sun, view, list);
  }
  if (!WaterMirror::enabled) return;
  const int everyFrames = movingDrawn.frame == Time::Frame() ? kMirrorFrames + 1 : kMirrorFrames;
  if (!mirror || IsDue(mirrorDrawn, view, everyFrames)) DrawMirror(*WaterMirror::enabled, view, list);
  view.properties.SetTexture("_Mirror", mirror);
  view.properties.SetVector("_MirrorX", glm::row(mirrorLens, 0));
  view.properties.SetVector("_MirrorY", glm::row(mirrorLens, 1));
  view.properties.SetVector("_MirrorW", glm::row(mirrorLens, 3));
  view.properties.SetFloat("_MirrorShown", 1);
}

void SidePasses::DrawStillShadows(const SunShadows& shadows, Vec3 sun, View& view, DrawList& list) {
  const uint64_t casters = DigestOfStillCasters();
  if (casters == 0) return;
  if (!still) still.emplace("_StillShadows", kStillMapSize);
  const Vec3 eye = WithY(Vec3(view.eye[3]), 0);
  const uint64_t digest = Digest(sun, casters);
  if (digest != stillDigest || Distance(eye, stillMiddle) > kStillSlack * shadows.stillReach) {
    stillDigest = digest;
    stillMiddle = eye;
    still->Aim(sun, eye, shadows.stillReach, kStillHeight);
    DrawOnly(kStillCaster, still->Begin(view), std::nullopt, list);
  }
  still->ShowIn(view);
}

void SidePasses::DrawMovingShadows(const SunShadows& shadows, Vec3 sun, View& view, DrawList& list) {
  if (IsDue(movingDrawn, view, kMovingShadowFrames)) {
    movingDrawn = {Time::Frame(), view.eye[3]};
    const float reach = shadows.MovingReach();
    moving.Aim(sun, view.eye[3] + view.eye[2] * (kMovingLead * reach), reach, kMovingHeight);
    View casters = moving.Begin(view);
    if (Graphics::IsSoftware()) casters.leastDistance = kCasterDetailDistance * reach;
    DrawOnly(kMovingCaster, casters, std::nullopt, list);
  }
  moving.ShowIn(view);
}

bool SidePasses::IsDue(const Moment& last, const View& view, int everyFrames) const {
  return !Graphics::IsSoftware() || Time::Frame() - last.frame >= everyFrames ||
         Distance(Vec3(view.eye[3]), last.eye) >= kCutMetres;
}

void SidePasses::DrawMirror(const WaterMirror& water, const View& view, DrawList& list) {
  const int width = RoundToInt(float(water.lines) * view.pixels.width / view.pixels.height);
  if (!mirror || mirror->Width() != width || mirror->Height() != water.lines)
    mirror = std::make_shared<RenderTexture>(width, water.lines);
  View below = view;
  below.pixels = {0, 0, float(width), float(water.lines)};
  below.Aim(Compose(kZero, kNoRotation, {1, -1, 1}) * view.eye, view.viewProjection * view.eye);
  below.upsideDown = true;
  below.leastSize = kLeastMirroredSize;
  below.leastDistance = water.detailDistance;
  below.properties.SetVector("_CameraPos", below.eye[3]);
  // The surface itself serves as the near plane, which cuts away all that lies under it.
  below.viewProjection = glm::row(below.viewProjection, 2, Vec4(kUp, 0) - glm::row(below.viewProjection, 3));

  GpuTexture::BeginDrawing(*mirror, 0, 0);
  DrawOnly(kMirrored, below, Color(0), list);
  GpuTexture::EndDrawing(*mirror);
  mirrorLens = below.viewProjection;
  mirrorDrawn = {Time::Frame(), view.eye[3]};
}
