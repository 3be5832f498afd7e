/*
 * Answers a RenderCube message that carries its own id by painting the sky into a cube map with a
 * camera made on demand, handing the picture to the materials and, if asked, having the diffuse
 * light computed a frame later.
 */
#include "world/sky/RenderCubemap.h"

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "ui/layout/MUI_Screen.h"
#include "world/sky/ComputeDiffuseEnvironmentMap.h"

COMPONENT(RenderCubemap, FIELDS(cubeCamera, id, mat, callDiffuseConverter), MESSAGES(SetBkgColor, RenderCube));

namespace {

constexpr int kAllFaces = 63;
constexpr float kNearClip = 1, kFarClip = 2500;

}  // namespace

int RenderCubemap::SizeForScreen(int screenHeight) {
  return screenHeight <= 489 ? 256 : screenHeight <= 644 ? 512 : 1024;
}

void RenderCubemap::RenderCube(int i) {
  if (i != id) return;
  cubemapSize = SizeForScreen(MUI_Screen::height());
  StartTask(UpdateCubemap(kAllFaces));
}

Task RenderCubemap::UpdateCubemap(int faceMask) {
  if (!cam) MakeCamera();
  cam->object->SetPosition(cubeCamera->Position());
  // The materials outlive the scene. To paint over its picture is quicker than to have the driver clear another.
  if (!cubemap && !mat.empty()) cubemap = std::static_pointer_cast<CubeMap>(mat[0]->GetTexture("_Cube"));
  // A map left by an earlier scene may have another size, if the screen's height has changed
  // since; it is then replaced.
  if (!cubemap || cubemap->Width() != cubemapSize) {
    cubemap = std::make_shared<CubeMap>(cubemapSize);
    cubemap->mipmaps = false;
  }
  cam->RenderToCube(*cubemap, faceMask);
  for (const auto& material : mat) material->SetTexture("_Cube", cubemap);
  if (!callDiffuseConverter) co_return;

  co_await NextFrame();
  object->Require<ComputeDiffuseEnvironmentMap>().ComputeConvolution(cubemap.get());
}

void RenderCubemap::MakeCamera() {
  cam = Object::Create("CubemapCamera")->Add<Camera>();
  cam->Enable(false);
  cam->nearClip = kNearClip;
  cam->farClip = kFarClip;
  // The colour is taken once, when the camera is made, so SetBkgColor must come before the first
  // RenderCube.
  cam->background = bkg;
  cam->layers = Layers::Mask("Sky");
}

void RenderCubemap::OnDisabled() {
  if (cam) cam->object->Destroy();
  cam = nullptr;
}
