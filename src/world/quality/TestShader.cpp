/*
 * Renders the probe once into a small picture, judges a single texel, and leaves the verdict in a
 * static flag for the sea's components before destroying its object.
 */
#include "world/quality/TestShader.h"

#include "engine/render/Camera.h"
#include "engine/render/Texture.h"

COMPONENT(TestShader);

namespace {

constexpr int kPictureSize = 32;
constexpr int kProbedTexel = 5;

}  // namespace

void TestShader::Start() {
  const auto picture = std::make_shared<RenderTexture>(kPictureSize, kPictureSize);
  Camera& camera = object->Require<Camera>();
  camera.target = picture;
  camera.Render();
  // If the read-back fails, the flag keeps its earlier value.
  if (picture->ReadBack()) {
    const Color probe = picture->GetPixel(kProbedTexel, kProbedTexel);
    useMaliFix = IsFailure(probe);
    Log::Info("#TestShader color=RGBA({:.3f}, {:.3f}, {:.3f}, {:.3f}) useMaliFix={}", probe.r, probe.g, probe.b,
              probe.a, useMaliFix ? "True" : "False");
  }
  object->Destroy();
}
