/*
 * Keeps a depth texture as seen along the sun's rays. `Aim` must set the lens before `Begin` hands
 * out a view to draw the casters with; `ShowIn` then gives shaders the same lens, so aiming again
 * without drawing would misplace the shadows. The view keeps a pointer to the map, which must
 * outlive it.
 */
#include "engine/render/gl/ShadowMap.h"

#include <glm/ext/matrix_clip_space.hpp>

#include "engine/render/Material.h"

ShadowMap::ShadowMap(std::string name, int size) : name(std::move(name)), size(size) {
  glBindTexture(GL_TEXTURE_2D, texture);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT16, size, size);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
    glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
  for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
    glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
}

void ShadowMap::Aim(Vec3 sunDirection, Vec3 middle, float reach, float height) {
  const Quat sun = LookRotation(sunDirection, kUp);
  right = sun * kRight;
  const Mat4 worldToSun = glm::inverse(Compose(kZero, sun));
  // Low sun foreshortens the ground but not what stands on it. At 30 degrees, a reach of 100 and a
  // height of 140 give 100 * 0.5 + 70 * 0.866, or about 111.
  const Vec3 half(reach, reach * -sunDirection.y + height / 2 * (sun * kUp).y, 2 * reach);
  // Moving by whole texels keeps the edges of the shadows from crawling.
  const Vec3 texel = 2.0f * half / float(size);
  const Vec3 center = glm::round(Vec3(worldToSun * Vec4(WithY(middle, height / 2), 1)) / texel) * texel;
  const Vec3 low = center - half, high = center + half;
  viewProjection = glm::orthoLH_NO(low.x, high.x, low.y, high.y, low.z, high.z) * worldToSun;
}

View ShadowMap::Begin(const View& camera) const {
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, texture, 0);
  View view = camera;
  // The map being drawn into must not be read at the same time.
  view.shadowMaps.clear();
  view.viewProjection = viewProjection;
  view.pixels = {0, 0, float(size), float(size)};
  view.standIn = Material::Load("screen/shadow-caster").get();
  view.properties.SetFloat("_ShadowPass", 1);
  view.properties.SetVector("_CameraRight", Vec4(right, 0));
  return view;
}

void ShadowMap::ShowIn(View& view) const {
  view.shadowMaps.push_back(this);
  // Takes -1..1 to 0..1. Transposed, each column is a row of the matrix, so a dot product gives
  // one coordinate.
  const Mat4 rows = glm::transpose(Compose(Vec3(0.5f), kNoRotation, Vec3(0.5f)) * viewProjection);
  for (int axis = 0; axis < 3; ++axis) view.properties.SetVector(name + "XYZ"[axis], rows[axis]);
}

void ShadowMap::Bind(const View& view, PropertyName name) {
  static std::optional<ShadowMap> blank;
  if (!blank || !blank->IsAlive()) blank.emplace("", 1);
  const auto found =
      std::ranges::find(view.shadowMaps, name, [](const ShadowMap* map) { return PropertyName(map->name); });
  glBindTexture(GL_TEXTURE_2D, (found != view.shadowMaps.end() ? **found : *blank).texture);
}
