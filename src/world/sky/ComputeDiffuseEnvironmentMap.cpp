/*
 * Turns a sky cube map into a map of diffuse light. The sky is first flattened into a list of
 * patches with a direction, a colour and a weight; each texel of the result then averages that
 * list, favouring what lies ahead of it. Publish hands the result to the materials, and an empty
 * one when the component is disabled.
 */
#include "world/sky/ComputeDiffuseEnvironmentMap.h"

#include "engine/render/Material.h"
#include "engine/render/Texture.h"

COMPONENT(ComputeDiffuseEnvironmentMap, FIELDS(mat));

namespace {

using Texel = ComputeDiffuseEnvironmentMap::Texel;

/// A texel that has burnt out to white is the sun, and far brighter than it can show.
constexpr float kBurntOut = 0.99f;
constexpr float kSunWeight = 20;

struct Patch {
  Texel texel;
  Vec3 direction;
  Color color;
  float weight = 0;
};

std::vector<Patch> PatchesOf(const CubeMap& sky) {
  const int size = sky.Width();
  std::vector<Patch> patches;
  for (int face = 0; face < CubeMap::kFaceCount; ++face) {
    // The middle texel of a face three wide has no offset, so this is the face's own normal.
    const Vec3 faceNormal = Normalize(ComputeDiffuseEnvironmentMap::getDirection(face, 1, 1, 3));
    for (int index = 0; index < size * size; ++index) {
      const Texel texel{face, index % size, index / size};
      const Vec3 ray = ComputeDiffuseEnvironmentMap::getDirection(face, texel.i, texel.j, size);
      const Color color = sky.GetPixel(face, texel.i, texel.j);
      // Texels towards a corner cover less of the sky: the middle of a face gives about 4 and a
      // corner about 0.77. The texel's area is left out, since LightFacing divides by the total.
      const float solidAngle = Dot(faceNormal, Normalize(ray)) / LengthSquared(ray);
      // The darkest channel must pass, so a pure yellow is not taken for the sun.
      const bool isSun = std::min({color.r, color.g, color.b}) > kBurntOut;
      patches.push_back({texel, Normalize(ray), color, isSun ? solidAngle * kSunWeight : solidAngle});
    }
  }
  return patches;
}

Color LightFacing(Vec3 normal, const std::vector<Patch>& patches) {
  Color sum = kClear;
  float total = 0;
  for (const Patch& patch : patches) {
    const float weight = patch.weight * std::max(0.0f, Dot(normal, patch.direction));
    sum += patch.color * weight;
    total += weight;
  }
  // Division by the weights gives a sky of one colour back unchanged. The total is above zero
  // because the normal comes from a patch in the list, which faces itself.
  return sum / total;
}

void SetToMean(CubeMap& cube, std::initializer_list<Texel> texels) {
  Color sum = kClear;
  for (const Texel& texel : texels) sum += cube.GetPixel(texel.face, texel.i, texel.j);
  for (const Texel& texel : texels) cube.SetPixel(texel.face, texel.i, texel.j, sum / float(texels.size()));
}

}  // namespace

void ComputeDiffuseEnvironmentMap::ComputeConvolution(const CubeMap* src) {
  if (!src) return Log::Error("_Cube == null on material: {}", mat.empty() ? "" : mat.front()->name);
  Publish(computeFilteredCubeMap(*src));
}

std::shared_ptr<CubeMap> ComputeDiffuseEnvironmentMap::computeFilteredCubeMap(const CubeMap& src) {
  // The list serves as both sources and targets: a side of 32 has 6144 patches, hence some 38
  // million steps.
  const std::vector<Patch> patches = PatchesOf(src);
  auto result = std::make_shared<CubeMap>(src.Width());
  result->mipmaps = true;
  for (const Patch& patch : patches)
    result->SetPixel(patch.texel.face, patch.texel.i, patch.texel.j, LightFacing(patch.direction, patches));
  result->Apply();
  return result;
}

Vec3 ComputeDiffuseEnvironmentMap::getDirection(int face, int i, int j, int size) {
  // The half aims at a texel's middle: with size 4, i = 0 gives -0.375 and i = 3 gives 0.375.
  const float across = (float(i) + 0.5f) / float(size) - 0.5f;
  const float down = (float(j) + 0.5f) / float(size) - 0.5f;
  switch (face) {
    case 0: return {0.5f, -down, -across};
    case 1: return {-0.5f, -down, across};
    case 2: return {across, 0.5f, down};
    case 3: return {across, -0.5f, -down};
    case 4: return {across, -down, 0.5f};
    case 5: return {-across, -down, -0.5f};
    default: return kZero;
  }
}

void ComputeDiffuseEnvironmentMap::setFaceAverage(CubeMap& cube, Texel a, Texel b) { SetToMean(cube, {a, b}); }

void ComputeDiffuseEnvironmentMap::setCornerAverage(CubeMap& cube, Texel a, Texel b, Texel c) {
  SetToMean(cube, {a, b, c});
}

void ComputeDiffuseEnvironmentMap::OnDisabled() { Publish(nullptr); }

void ComputeDiffuseEnvironmentMap::Publish(std::shared_ptr<CubeMap> cube) {
  filteredCubeMap = std::move(cube);
  for (const auto& material : mat) material->SetTexture("_CubeL", filteredCubeMap);
}
