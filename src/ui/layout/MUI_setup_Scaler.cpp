/*
 * Derives one UI scale from the screen, publishes it and applies it to its own object. Handhelds
 * go by physical height, desktops by a height estimated from the pixel count. Update recalculates
 * when the screen's checksum changes.
 */
#include "ui/layout/MUI_setup_Scaler.h"

#include "engine/render/Screen.h"
#include "frame/platform/Platform.h"
#include "ui/layout/MUI_Screen.h"
#include "ui/settings/MUI_data.h"

COMPONENT(MUI_setup_Scaler, FIELDS(updateWhenCreated, enlargeScaleRatio, hud),
          MESSAGES(UpdateScale, UpdateScaleIfNotUpdated, SetEnlargeScale));

namespace {

constexpr float kMillimetresPerInch = 25.4f;
constexpr float kSmallestHeightInMM = 40;
constexpr float kLargestHeightInMM = 150;
constexpr float kPortraitScale = 0.75f;
/// In UI units: that of the screen at full size, and what the parts of the HUD need side by side.
constexpr float kScreenHeight = 10, kHudWidth = 21.3f;
/// The tallest desktop window that shows the UI at full size.
constexpr float kFullSizePixels = 480;

// Up to 90 mm the scale stays 1. A height of 150 mm gives 90 / 150 = 0.6, which an enlargeRatio of
// 0.5 lifts to 0.8.
float ScaleForHeight(float millimetres, float enlargeRatio) {
  const float scale = std::min(1.0f, MUI_setup_Scaler::maxScreenHeightInMM / millimetres);
  return Lerp(scale, 1, enlargeRatio);
}

/// Monitors with more lines tend to have smaller pixels.
float PixelPitch(int height) { return height > 1500 ? 0.5f : height > 1080 ? 0.7f : height > 950 ? 0.8f : 1; }

bool IsHandheld() { return (Platform::android || Platform::iOS) && (!Platform::editor || Platform::isDeviceSimulator); }

}  // namespace

float MUI_setup_Scaler::HandheldScale(int width, int height, float dpi, float enlargeRatio) {
  // Without a usable dpi the largest height is assumed, which gives the smallest scale.
  const float millimetres = dpi > 0 ? height * kMillimetresPerInch / dpi : kLargestHeightInMM;
  const float scale = ScaleForHeight(Clamp(millimetres, kSmallestHeightInMM, kLargestHeightInMM), enlargeRatio);
  return height < width ? scale : scale * kPortraitScale;
}

float MUI_setup_Scaler::DesktopScale(int height, float enlargeRatio) {
  // For 1080 lines: 1080 * 90 / 480 * 0.8 = 162 mm, so the scale is 90 / 162, about 0.56.
  return ScaleForHeight(height * maxScreenHeightInMM / kFullSizePixels * PixelPitch(height), enlargeRatio);
}

float MUI_setup_Scaler::HudScale() {
  // A 4:3 desktop screen is 13.3 units wide at full size, which caps the scale at about 0.63.
  return IsHandheld() ? MUI_data::scale : std::min(MUI_data::scale, kScreenHeight * Screen::Aspect() / kHudWidth);
}

void MUI_setup_Scaler::OnCreated() {
  if (updateWhenCreated) UpdateScaleIfNotUpdated();
}

void MUI_setup_Scaler::Update() {
  if (screenChecksum != MUI_Screen::Checksum()) UpdateScale();
}

void MUI_setup_Scaler::UpdateScale() {
  // Kept from the first calculation only, so that repeated updates do not compound. Having a value
  // also marks the scale as calculated.
  if (!myScale) myScale = object->LocalScale();
  screenChecksum = MUI_Screen::Checksum();
  const int height = MUI_Screen::height();
  MUI_data::scale = IsHandheld() ? HandheldScale(MUI_Screen::width(), height, Screen::Dpi(), enlargeScaleRatio)
                                 : DesktopScale(height * testResolutionDownscale, enlargeScaleRatio);
  object->SetLocalScale(*myScale * (hud ? HudScale() : MUI_data::scale));
}

void MUI_setup_Scaler::UpdateScaleIfNotUpdated() {
  if (!myScale) UpdateScale();
}

void MUI_setup_Scaler::SetEnlargeScale(float ratio) {
  enlargeScaleRatio = ratio;
  if (myScale) UpdateScale();
}
