/*
 * Slides two of the layers along with the camera at sea level, hands the glitter's settings and
 * direction to the shaders through `_Glitter`, and fills the swell's texture once at the start.
 */
#include "world/sea/SeaLayers.h"

#include "engine/render/Graphics.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "sea/camera/CameraMovement.h"
#include "world/scene/SceneBuilder.h"

COMPONENT(SceneFogMove);
COMPONENT(WaterSpecularMove);
COMPONENT(SeaGlitter);
COMPONENT(WaveGenerator, FIELDS(tex));

namespace {

void KeepUnderCamera(Object& layer) {
  if (CameraMovement::t) layer.SetPosition(WithY(CameraMovement::t->Position(), 0));
}

}  // namespace

void SceneFogMove::LateUpdate() { KeepUnderCamera(*object); }

void WaterSpecularMove::LateUpdate() { KeepUnderCamera(*object); }

Task WaterSpecularMove::FaceSun() {
  co_await Frames(2);  // the scene's builder places the sun
  object->SetEulerAngles(WithY(object->EulerAngles(), SceneBuilder::sunAngle));
}

void SeaGlitter::LateUpdate() {
  const Material& look = *object->Require<Renderer>().SharedMaterial();
  const Vec3 path = object->Forward();
  Graphics::globals.SetVector("_Glitter", {look.GetFloat("_power"), look.GetFloat("_wave"), path.x, path.z});
}

// Globals outlast the component, so without this zero vector the last settings would stay in
// force.
void SeaGlitter::OnDisabled() { Graphics::globals.SetVector("_Glitter", Vec4()); }

void WaveGenerator::Start() {
  for (int j = 0; j < tex->Height(); ++j) {
    for (int i = 0; i < tex->Width(); ++i) {
      const float u = float(i) / float(tex->Width()), v = float(j) / float(tex->Height());
      // Halving the sum keeps it within -1 and 1, and the square within 0 and 1: sines of 1 and 0
      // give 0.25.
      tex->SetPixel(i, j, Color(Square((std::sin(6 * kPi * u + v) + std::sin(2 * kPi * v)) / 2)));
    }
  }
  tex->Apply();
}
