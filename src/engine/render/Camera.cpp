/*
 * Keeps the list of enabled cameras, converts points between world, viewport and pixels, and
 * starts drawing into textures on request. The conversions share PixelRect and HalfViewAt, so the
 * two directions agree and both follow the size of the target or the screen. ScreenPointToRay and
 * WorldToScreen are built on the other conversions, so a change to those reaches them too.
 */
#include "engine/render/Camera.h"

#include <glm/ext/matrix_clip_space.hpp>

#include "engine/render/Frustum.h"
#include "engine/render/Graphics.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "engine/render/gl/CameraPass.h"
#include "engine/scene/Reflection.h"

COMPONENT(Camera, FIELDS(orthographic, fieldOfView, orthographicSize, nearClip, farClip, layers, depth, viewport, clear,
                         background));

namespace {

std::vector<Camera*> enabledCameras;

}  // namespace

void Camera::OnEnabled() { enabledCameras.push_back(this); }

// The list holds plain pointers, so a camera has to leave it before it is destroyed.
void Camera::OnDisabled() { std::erase(enabledCameras, this); }

Camera* Camera::Main() {
  // If several carry the tag, the one enabled first is taken.
  const auto main =
      std::ranges::find_if(enabledCameras, [](Camera* each) { return each->object->tag == "MainCamera"; });
  return main != enabledCameras.end() ? *main : nullptr;
}

std::vector<Camera*> Camera::All() {
  std::vector<Camera*> cameras = enabledCameras;
  // The sort is stable, so cameras of equal depth draw in the order in which they were enabled.
  std::ranges::stable_sort(cameras, {}, &Camera::depth);
  return cameras;
}

Rect Camera::PixelRect() const {
  const Vec2 size = target ? Vec2(target->Width(), target->Height()) : Screen::Size();
  return {viewport.x * size.x, viewport.y * size.y, viewport.width * size.x, viewport.height * size.y};
}

float Camera::Aspect() const {
  const Rect pixels = PixelRect();
  // An empty area counts as square, which avoids a division by zero.
  return pixels.width > 0 && pixels.height > 0 ? pixels.width / pixels.height : 1;
}

Vec2 Camera::HalfViewAt(float distance) const {
  // Half the width and height of the view: at 60 degrees, 10 units ahead, half the height is 10 *
  // tan(30°), about 5.8. An orthographic view ignores the distance.
  return Vec2(Aspect(), 1) * (orthographic ? orthographicSize : distance * std::tan(fieldOfView * kDegToRad / 2));
}

Mat4 Camera::Projection(float aspect) const {
  if (!orthographic) return glm::perspectiveLH_NO(fieldOfView * kDegToRad, aspect, nearClip, farClip);
  const float halfWidth = orthographicSize * aspect;
  return glm::orthoLH_NO(-halfWidth, halfWidth, -orthographicSize, orthographicSize, nearClip, farClip);
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
  const Rect pixels = PixelRect();
  // From pixels to -1 to 1 across the view: x 600 in an area 800 wide that starts at 0 becomes
  // 0.5.
  const Vec2 offCenter = (Vec2(point) - Vec2(pixels.x, pixels.y)) / Vec2(pixels.width, pixels.height) * 2.0f - 1.0f;
  return object->Position() + object->Rotation() * Vec3(offCenter * HalfViewAt(point.z), point.z);
}

Ray Camera::ScreenPointToRay(Vec2 point) const {
  const Vec3 near = ScreenToWorld(Vec3(point, nearClip));
  // Orthographic rays are all parallel; in perspective the direction runs through the same pixel
  // on the near and far planes.
  return {near, orthographic ? object->Forward() : Normalize(ScreenToWorld(Vec3(point, farClip)) - near)};
}

Vec3 Camera::WorldToViewport(Vec3 point) const {
  const Vec3 local = Inverse(object->Rotation()) * (point - object->Position());
  const Vec2 half = HalfViewAt(local.z);
  // In perspective a point level with the camera has no place in the view and gets 0, 0. Behind it
  // the half view is negative and mirrors x and y, so look at z first.
  return Vec3(half.y != 0 ? Vec2(local) / half * 0.5f + 0.5f : Vec2(), local.z);
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
  const Rect pixels = PixelRect();
  const Vec3 share = WorldToViewport(point);
  return {pixels.x + share.x * pixels.width, pixels.y + share.y * pixels.height, share.z};
}

bool Camera::Sees(const Bounds& bounds) const {
  // The object's scale is left out of the view matrix, so it does not affect what is seen.
  return Frustum(Projection(Aspect()) * glm::inverse(Compose(object->Position(), object->Rotation()))).Touches(bounds);
}

void Camera::Render() {
  if (Graphics::IsOpen() && target) CameraPass::Draw(*this, *target);
}

void Camera::RenderToCube(CubeMap& cube, int faceMask) {
  if (!Graphics::IsOpen()) return;
  for (int face = 0; face < CubeMap::kFaceCount; ++face) {
    // A mask of 5 has bits 0 and 2 set and draws those two faces.
    if (faceMask >> face & 1) CameraPass::DrawCubeFace(*this, cube, face);
  }
}
