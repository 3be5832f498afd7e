#pragma once

#include "engine/Engine.h"

/// A screen that store pictures are taken for.
struct TestResolutionConfig {
  int width;
  int height;
  int dpi;
  bool PC;
  std::string_view screenshotName;
};

/// Shrinks a UI root on large screens, so that controls keep a handy size, and publishes the factor as
/// `MUI_data::scale`.
class MUI_setup_Scaler : public Component {
public:
  static constexpr float maxScreenHeightInMM = 90;
  static constexpr std::array<TestResolutionConfig, 8> testResolutions{{
      {2560, 1440, 577, false, "Screen_Android_Phone_16_9_2560_x_1440"},
      {1920, 1200, 323, false, "Screen_Android_Tablet_16_10_1920_x_1200"},
      {2560, 1600, 300, false, "Screen_Android_Tablet_16_10_2560_x_1600"},
      {2208, 1242, 401, false, "Screen_iPhone_16_9_2208_x_1242"},
      {2688, 1242, 458, false, "Screen_iPhoneX_wide_2688_x_1242"},
      {2732, 2048, 264, false, "Screen_iPad_4_3_2732_x_2048"},
      {2560, 1600, 0, true, "Screen_Mac_16_10_2560_x_1600"},
      {1920, 1080, 0, true, "Screen_PC_16_9_1920_x_1080"},
  }};
  static constexpr std::array<std::string_view, 7> testScreenshotLanguages{"en", "fr", "ge", "es", "ru", "ua", "ch"};
  static inline int testResolutionDownscale = 1;
  static inline int currTestResolutionsIndex = -1;

  bool updateWhenCreated = true;
  /// 0 to 1: how far a shrunk UI is pulled back towards full size.
  float enlargeScaleRatio = 0;
  /// It belongs to the HUD, or to another screen whose parts lie side by side.
  bool hud = false;

  void UpdateScale();
  void UpdateScaleIfNotUpdated();
  void SetEnlargeScale(float ratio);

  static float HandheldScale(int width, int height, float dpi, float enlargeRatio);
  static float DesktopScale(int height, float enlargeRatio);
  /// On a narrow desktop screen the HUD shrinks, so that its parts still fit side by side.
  static float HudScale();

private:
  void OnCreated() override;
  void Start() override { UpdateScaleIfNotUpdated(); }
  void Update() override;

  /// As designed; known once a scale has been calculated.
  std::optional<Vec3> myScale;
  int screenChecksum = 0;
};
