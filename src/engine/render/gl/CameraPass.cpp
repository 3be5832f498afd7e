/*
 * Draws what a camera sees into a render target or one face of a cube map. Both ways fill a `View`
 * with its pixels, projection and light, then have a kept draw list paint it. A main camera with
 * perspective runs the side passes before its own scene. On a software rasteriser the world may
 * take a detour through a smaller canvas, which is then laid on the target. Callers of `DrawInto`
 * begin the target before it and end it afterwards, as `Draw` does.
 */
#include "engine/render/gl/CameraPass.h"

#include <glm/ext/matrix_clip_space.hpp>
#include <numbers>

#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Frustum.h"
#include "engine/render/Light.h"
#include "engine/render/gl/DrawList.h"
#include "engine/render/gl/GlyphAtlas.h"
#include "engine/render/gl/GpuTexture.h"
#include "engine/render/gl/SidePasses.h"
#include "engine/scene/Object.h"

namespace CameraPass {
namespace {

constexpr int kSamples = 4;
/// How large a software rasteriser draws the world, as a share of its size on the screen.
constexpr float kCanvasScale = 0.88f;
/// The lens that level-of-detail distances are meant for.
constexpr float kUsualFieldOfView = 60;

/// The forward and up of each face of a cube map.
constexpr std::array<std::pair<Vec3, Vec3>, CubeMap::kFaceCount> kCubeFaces{{{{1, 0, 0}, kUp},
                                                                             {{-1, 0, 0}, kUp},
                                                                             {kUp, {0, 0, -1}},
                                                                             {{0, -1, 0}, kForward},
                                                                             {kForward, kUp},
                                                                             {{0, 0, -1}, kUp}}};

/// Shaders have only floats, so their clock starts again before it grows coarse. The period holds a whole number of
/// every wave whose rate is a multiple of 0.1, and those do not jump.
float ShaderClock(double seconds) {
  // About 6283 seconds: a wave with rate 0.3 makes exactly 300 turns in it. The remainder is taken
  // in double, as narrowing to float first would already have lost the fine steps.
  constexpr double kPeriodSeconds = 2000 * std::numbers::pi;
  return float(std::fmod(seconds, kPeriodSeconds));
}

void SetCommonProperties(View& view) {
  // The fourth column of the eye's matrix is its position.
  view.properties.SetVector("_CameraPos", view.eye[3]);
  view.properties.SetVector("_ScreenSize", {view.pixels.width, view.pixels.height, 0, 0});
  view.properties.SetFloat("_Time", ShaderClock(Time::Now()));
  view.properties.SetFloat("_RealTime", ShaderClock(Time::Real()));
  view.properties.SetFloat("_FieldPerUv", GlyphAtlas::FieldPerUv());
}

void SetSun(View& view, const Camera& camera) {
  if (camera.orthographic) {
    // Replaces the whole set of properties, so anything set earlier would be lost. Flat views
    // thereby look the same whatever lights the scene has.
    view.properties = Daylight();
    // With a far clip of 100 the fog starts at 1000, beyond all that this camera can show.
    view.properties.SetFloat("_FogStart", camera.farClip * 10);
    return;
  }
  view.properties.SetColor("_ColorAmbient", Graphics::ambientLight);
  // Each match overwrites the one before, so the last directional light that shares a layer with
  // the view wins.
  for (const Light* light : Light::All()) {
    if (light->type != LightType::directional || !(light->layers.bits & view.layers.bits)) continue;
    view.properties.SetVector("_SunDir", Vec4(light->object->Forward(), 0));
    view.properties.SetColor("_ColorSun", light->color * light->intensity);
  }
}

void SetPointLights(View& view) {
  const Frustum frustum(view.viewProjection);
  std::vector<const Light*> lights;
  for (const Light* light : Light::All()) {
    // Lights without range or intensity are left out here, which also keeps the division in the
    // sort below from meeting a zero.
    const bool shines = light->type == LightType::point && light->intensity > 0 && light->range > 0;
    // A box with sides of twice the range encloses the whole sphere that the light reaches.
    const Bounds reach = Bounds::FromCenter(light->object->Position(), Vec3(2 * light->range));
    if (shines && (light->layers.bits & view.layers.bits) && frustum.Touches(reach)) lights.push_back(light);
  }
  std::ranges::stable_sort(lights, {}, [&](const Light* light) {
    // Distance counts in relation to range and intensity. With a range of 10, a light of intensity
    // 1 at 20 scores 2 and comes after one of intensity 2 at 30, which scores 1.5.
    return Distance(light->object->Position(), Vec3(view.eye[3])) / (light->range * light->intensity);
  });
  const int count = std::min(int(lights.size()), View::kMaxPointLights);
  for (int i = 0; i < count; ++i) {
    // The fourth component carries the inverse square of the range, 0.01 for a range of 10.
    view.lightPositions[i] = Vec4(lights[i]->object->Position(), 1 / Square(lights[i]->range));
    view.lightColors[i] = lights[i]->color * lights[i]->intensity;
  }
  view.properties.SetFloat("_PointLightCount", float(count));
}

/// The one that is kept from frame to frame, made anew with each context.
template <class T>
T& Kept() {
  // Each `T` has its own static, so the draw list and the side passes are kept apart.
  static std::optional<T> kept;
  if (!kept || !kept->IsAlive()) kept.emplace();
  return *kept;
}

// Expects an aimed view, since the point lights need its eye and frustum. The layers are set first
// because both light steps filter by them, and the sun precedes the other properties because it
// may replace them all.
void Prepare(View& view, const Camera& camera) {
  view.layers = camera.layers;
  SetSun(view, camera);
  SetPointLights(view);
  SetCommonProperties(view);
  view.properties.SetFloat("_FarClip", camera.farClip);
}

void DrawScene(const View& view, const Camera& camera, ClearMode clear) {
  Painter painter(view);
  painter.Clear(clear == ClearMode::color ? std::optional(camera.background) : std::nullopt,
                clear != ClearMode::nothing);
  Kept<DrawList>().Draw(view, painter);
}

Rect PixelsOf(const Rect& viewport, const Texture& target) {
  const Vec2 size(target.Width(), target.Height()), corner(viewport.x, viewport.y);
  // Rounds both corners instead of a corner and a size, so neighbours meet without a gap: split at
  // 0.3 of 101 pixels, one viewport ends and the next begins at 30.
  const Vec2 low = glm::round(corner * size),
             high = glm::round((corner + Vec2(viewport.width, viewport.height)) * size);
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

/// Multisampling would double a software rasteriser's work. It draws the world into a picture of its own instead, a
/// little smaller than the screen, whose edges are smoothed as it is laid on the target.
const std::shared_ptr<RenderTexture>& Canvas(const Rect& pixels) {
  static std::shared_ptr<RenderTexture> canvas;
  // A viewport of 1000 x 500 pixels gets a canvas of 880 x 440. There is one canvas for all
  // cameras, made anew when the size differs.
  const int width = RoundToInt(pixels.width * kCanvasScale), height = RoundToInt(pixels.height * kCanvasScale);
  if (!canvas || canvas->Width() != width || canvas->Height() != height)
    canvas = std::make_shared<RenderTexture>(std::max(width, 1), std::max(height, 1));
  return canvas;
}

void LaySmoothed(const std::shared_ptr<RenderTexture>& canvas, const RenderTexture& target, const Rect& pixels) {
  // The canvas must be finished before it can be read as a texture, and the target begun again
  // because the canvas took its place.
  GpuTexture::EndDrawing(*canvas);
  Begin(target);
  Material material = *Material::Load("screen/smooth-edges");
  material.SetTexture("_MainTex", canvas);
  material.SetVector("_TexelSize", {1.0f / canvas->Width(), 1.0f / canvas->Height(), 0, 0});
  View view = FlatView(target, Vec2(1));
  // Narrows the flat view from the whole target to the camera's viewport. Its coordinates still
  // run from 0 to 1, so the quad at (0.5, 0.5) sits in the middle.
  view.pixels = pixels;
  Painter painter(view);
  painter.Clear(std::nullopt, true);
  painter.Draw(*Mesh::Load("quad"), 0, material, Compose({0.5f, 0.5f, 0}));
}

}  // namespace

const Properties& Daylight() {
  // Built on the first call and then shared as a constant; `SetSun` copies it before it moves the
  // fog.
  static const Properties daylight = [] {
    Properties light;
    light.SetVector("_SunDir", Vec4(glm::normalize(Vec3(0.45f, -0.7f, 0.55f)), 0));
    light.SetColor("_ColorSun", Hex(0xFFF2D8));
    light.SetColor("_ColorAmbient", Hex(0x757880));
    light.SetColor("_ColorSky", Hex(0x5B97D8));
    light.SetColor("_ColorSkySun", Hex(0xB8D8F0));
    light.SetColor("_ColorWater", Hex(0x14587A));
    light.SetColor("_ColorFog", Hex(0xC2D9E8));
    light.SetColor("_ColorFogSun", Hex(0xF4EBD6));
    light.SetFloat("_FogStart", 300);
    light.SetFloat("_FogLength", 600);
    light.SetFloat("_FogHeight", 100);
    light.SetFloat("_Murk", 0);
    return light;
  }();
  return daylight;
}

View FlatView(const Texture& target, Vec2 extent) {
  View view;
  view.pixels = PixelsOf({0, 0, 1, 1}, target);
  // With an extent of (1280, 720), the point (640, 360) falls in the middle of the target, and
  // depths from -1 to 1 are kept.
  view.Aim(Mat4(1), glm::orthoLH_NO(0.0f, extent.x, 0.0f, extent.y, -1.0f, 1.0f));
  SetCommonProperties(view);
  return view;
}

void Begin(const RenderTexture& target) {
  GpuTexture::BeginDrawing(target, 0, Graphics::antiAliasing && !Graphics::IsSoftware() ? kSamples : 0);
}

void DrawInto(const Camera& camera, const RenderTexture& target) {
  View view;
  const Rect pixels = PixelsOf(camera.viewport, target);
  // An empty viewport shows nothing, and its height would be a divisor in the aspect below.
  if (pixels.width <= 0 || pixels.height <= 0) return;
  // The canvas is laid over the whole viewport, so only a camera that clears to a colour may use
  // it. One that adds to an earlier picture draws straight into the target.
  const bool smoothed =
      Graphics::antiAliasing && Graphics::IsSoftware() && !camera.orthographic && camera.clear == ClearMode::color;
  const std::shared_ptr<RenderTexture> canvas = smoothed ? Canvas(pixels) : nullptr;
  view.pixels = canvas ? Rect{0, 0, float(canvas->Width()), float(canvas->Height())} : pixels;
  view.orthographic = camera.orthographic;
  // A field of view of 30 gives 0.5 at a detail scale of 1, and 0.25 at a scale of 2.
  view.remoteness = camera.orthographic ? 0 : camera.fieldOfView / kUsualFieldOfView / Graphics::detailDistanceScale;
  // The aspect comes from the viewport and not from the canvas, whose rounded sides may differ a
  // little in proportion.
  view.Aim(Compose(camera.object->Position(), camera.object->Rotation()),
           camera.Projection(pixels.width / pixels.height));
  Prepare(view, camera);
  if (&camera == Camera::Main() && !camera.orthographic) {
    Kept<SidePasses>().Draw(view, Kept<DrawList>());
  }
  // Begun here although the caller has done so already: the side passes have run in between, and a
  // smoothed view goes to the canvas instead.
  Begin(canvas ? *canvas : target);
  DrawScene(view, camera, camera.clear);
  // Leaves the target begun, ready for the next camera or for `EndDrawing`.
  if (canvas) LaySmoothed(canvas, target, pixels);
}

void Draw(const Camera& camera, const RenderTexture& target) {
  Begin(target);
  DrawInto(camera, target);
  GpuTexture::EndDrawing(target);
}

void DrawCubeFace(const Camera& camera, const CubeMap& cube, int face) {
  View view;
  view.pixels = PixelsOf({0, 0, 1, 1}, cube);
  // A cube map keeps the top row of a face first.
  view.upsideDown = true;
  // A right angle at an aspect of 1 makes the six faces meet at their edges.
  Mat4 projection = glm::perspectiveLH_NO(kPi / 2, 1.0f, camera.nearClip, camera.farClip);
  // Turns the picture over, which also reverses the winding of its triangles.
  projection[1][1] *= -1;
  view.Aim(Compose(camera.object->Position(), LookRotation(kCubeFaces[face].first, kCubeFaces[face].second)),
           projection);
  Prepare(view, camera);
  GpuTexture::BeginDrawing(cube, face, 0);
  // A face is cleared to the background whatever the camera's own `clear` says, so nothing remains
  // from an earlier drawing.
  DrawScene(view, camera, ClearMode::color);
  GpuTexture::EndDrawing(cube);
}

}  // namespace CameraPass
