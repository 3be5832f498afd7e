/*
 * Compares the inputs of the picture with those it was last built for on each update, and rebuilds
 * the render texture, the quad and its material when they differ. A change of the custom numbers
 * takes a shorter way: a flag makes the next Update rewrite the material's values and nothing
 * else. While the quad is active, the gain also follows the angle between camera and sun.
 */
#include "ui/colour/ColorSetup.h"

#include <utility>

#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "ui/input/MUI_Input.h"
#include "ui/settings/MUI_data.h"
#include "world/weather/Weather.h"

COMPONENT(ColorSetup, FIELDS(quad, cam));

namespace {

constexpr std::array kFloatProperties = {"Rh", "Gh", "Bh", "Rm", "Gm", "Bm", "Rs", "Gs", "Bs", "_saturation"};
constexpr const char* kTintProperty = "_ColorS";

constexpr float kNeutralGain = 3;
constexpr float kSunDimming = 0.6f;
constexpr float kViewHeight = 10;  // Of the UI camera.

// Below full sharpness the slider runs from 0.5 to 0.8 of the screen.
constexpr float kLowestScale = 0.5f;
constexpr float kScaleRange = 0.3f;
constexpr int kSmallestReducedScreen = 400;
constexpr float kFewestRows = 320;

std::shared_ptr<Material> StyleMaterial(eColorSetupMaterial style) {
  return Material::Load("COLOR_STYLE/" + EnumName(style));
}

}  // namespace

ColorSetup::Inputs ColorSetup::Inputs::Now() {
  return {.screen = Screen::Size(),
          .scale = RenderScale(MUI_data::GetFloat(eSlider::resolution), Screen::Height()),
          .style = MUI_data::Get(eCheck::useColorSetup) ? Weather::colorSetupMaterial : eColorSetupMaterial::_none_,
          .custom = MUI_data::Get(eCheck::useCustomColorSetup)};
}

float ColorSetup::RenderScale(float slider, int screenHeight) {
  if (slider >= 1 || screenHeight <= kSmallestReducedScreen) return 1;
  // Slider 0.5 gives 0.65, or 702 rows of 1080. The second term keeps at least 320 rows: on a
  // screen of 600, slider 0 would give 300, so the scale rises from 0.5 to about 0.53.
  return std::max(kLowestScale + slider * kScaleRange, kFewestRows / float(screenHeight));
}

void ColorSetup::Update() {
  if (Inputs::Now() != built) UpdateTexture();
  if (std::exchange(updateChangedCustomSetup, false)) UpdateMaterialParams();
  if (quad->IsActiveSelf()) DimAgainstSun();
}

void ColorSetup::UpdateTexture() {
  if (!cam) cam = Camera::Main();
  // Leaving built untouched makes the next Update find the same difference and try again.
  if (!cam) return;
  built = Inputs::Now();
  // A lower resolution needs the quad even without a colour style, so a material is then loaded
  // for _none_ as well.
  const bool needed = built.style != eColorSetupMaterial::_none_ || built.scale < 1;
  const auto material = needed ? StyleMaterial(built.style) : nullptr;

  // Without a material the quad cannot show the texture, so the camera goes back to drawing at
  // full size.
  resolution = material ? built.scale : 1;
  MUI_Input::camera2ResolutionMul = resolution;
  quad->SetActive(material != nullptr);
  quad->Require<Renderer>().SetMaterial(material);
  cam->target = nullptr;
  if (material) DrawThroughQuad();
}

void ColorSetup::DrawThroughQuad() {
  const Vec2 size = built.screen * resolution;
  cam->target = std::make_shared<RenderTexture>(TruncateToInt(size.x), TruncateToInt(size.y));
  QuadMaterial().SetTexture("_MainTex", cam->target);
  QuadMaterial().SetFloat("_gain", kNeutralGain);
  quad->SetLocalScale({kViewHeight * Screen::Aspect(), kViewHeight, quad->LocalScale().z});
  // The quad has just been given another material, so the numbers of a style have to be written
  // into it again.
  UpdateMaterialParams();
}

void ColorSetup::UpdateMaterialParams() {
  if (!quad->IsActiveSelf() || built.style == eColorSetupMaterial::_none_) return;
  if (!MUI_data::Get(eCheck::useCustomColorSetup)) {
    SetupMaterialFromValues(QuadMaterial(), GetColorSetupValuesFromStyle(built.style));
    return;
  }
  // Slot 0 holds the setup for the whole day; the other slots are indexed by style.
  // Window_CustomColorFX edits the same slots.
  const size_t index = MUI_data::Get(eCheck::customColorSetupSeparateTimeOfDays) ? size_t(built.style) : 0;
  if (index < MUI_data::customColorSetup.size())
    SetupMaterialFromValues(QuadMaterial(), MUI_data::customColorSetup[index]);
}

void ColorSetup::DimAgainstSun() {
  if (!cam) return;
  // Only a view against sunDir counts. With unit vectors, facing runs from 0 to -1 and the gain
  // from 3 down to 2.4; at -0.5 it is 2.85.
  const float facing = std::min(0.0f, Dot(Weather::sunDir, cam->object->Forward()));
  QuadMaterial().SetFloat("_gain", kNeutralGain - kSunDimming * Square(facing));
}

std::vector<float> ColorSetup::GetColorSetupValuesFromStyle(eColorSetupMaterial style) {
  const auto material = StyleMaterial(style);
  // Callers still get a list of full length, filled with zeros, when the style has no material.
  if (!material) return std::vector<float>(kValueCount);
  std::vector<float> values;
  for (const char* property : kFloatProperties) values.push_back(material->GetFloat(property));
  const Color tint = material->GetColor(kTintProperty);
  values.insert(values.end(), {tint.r, tint.g, tint.b});
  return values;
}

void ColorSetup::SetupMaterialFromValues(Material& material, const std::vector<float>& values) {
  if (values.size() < kValueCount) return;
  auto value = values.begin();
  for (const char* property : kFloatProperties) material.SetFloat(property, *value++);
  // The loop has moved the iterator past the ten floats, so these are values 10, 11 and 12.
  material.SetColor(kTintProperty, Rgb(value[0], value[1], value[2]));
}

std::string ColorSetup::GetResolutionText() const {
  // Truncated in the same way as the render texture, so the text matches its real size.
  const Vec2 size = Screen::Size() * resolution;
  return fmt::format("{}x{}", TruncateToInt(size.x), TruncateToInt(size.y));
}

Material& ColorSetup::QuadMaterial() const { return *quad->Require<Renderer>().OwnMaterial(); }
