/*
 * Fits the sea's mesh, material and glitter to the quality slider, which Update compares each
 * frame with the value last applied. The driver test decides which set of materials is used. Water
 * colours changed elsewhere reach the shaders only when UpdateQuality next runs.
 */
#include "world/quality/Quality.h"

#include "engine/render/Graphics.h"
#include "engine/render/Renderer.h"
#include "ui/settings/MUI_data.h"
#include "world/quality/TestShader.h"

COMPONENT(Quality, FIELDS(sea, seaBottom, seaSpecular, seaMeshLo, seaMeshHi, seaMatLo, seaMatHi, seaMatLo_MaliFix,
                          seaMatHi_MaliFix, seaBottom_MaliFix));

namespace {

constexpr float kGlitterAbove = 0.5f;

}  // namespace

void Quality::OnCreated() { sr = &sea->Require<Renderer>(); }

void Quality::Start() {
  sea->SetActive(true);
  if (TestShader::useMaliFix) {
    Log::Info("#Quality using MaliFix");
    seaBottom->Require<Renderer>().SetMaterial(seaBottom_MaliFix);
  }
  // The applied quality is static and outlasts a scene, so Update alone might see no change and
  // leave a new sea untouched.
  UpdateQuality();
}

void Quality::Update() {
  if (quality != MUI_data::GetFloat(eSlider::graphicsQuality)) UpdateQuality();
}

void Quality::UpdateQuality() {
  quality = MUI_data::GetFloat(eSlider::graphicsQuality);
  Graphics::globals.SetColor("_ColorWater", colorWater);
  Graphics::globals.SetColor("_ColorShallows", colorWaterNoSurface);
  sr->Enable(true);
  // WaterWaves reads the quality stored above. At 0.6 the sea glitters on the low mesh; at 0.9 it
  // has both.
  sr->mesh = WaterWaves() ? seaMeshHi : seaMeshLo;

  const bool high = quality > kGlitterAbove;
  seaSpecular->SetActive(high);
  if (TestShader::useMaliFix) {
    sr->SetMaterial(high ? seaMatHi_MaliFix : seaMatLo_MaliFix);
  } else {
    sr->SetMaterial(high ? seaMatHi : seaMatLo);
  }
}
