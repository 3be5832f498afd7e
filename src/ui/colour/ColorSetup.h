#pragma once

#include "engine/Engine.h"
#include "ui/colour/eColorSetupMaterial.h"

/// Grades the picture of the sea by the time of day, and draws it at a lower resolution when the
/// player asks for that. For either, the camera draws into a texture that a quad behind the UI shows.
///
/// A colour setup is 13 numbers: red, green and blue of the lights, of the midtones and of the
/// shadows; the saturation; and red, green and blue of the tint.
class ColorSetup : public Component {
public:
  static constexpr size_t kValueCount = 13;
  static inline Ref<ColorSetup> instance;

  Ref<Object> quad;
  Ref<Camera> cam;  ///< The main camera, when left empty.

  /// The share of the screen's height to draw at, for a position of the sharpness slider.
  static float RenderScale(float slider, int screenHeight);
  static std::vector<float> GetColorSetupValuesFromStyle(eColorSetupMaterial style);
  static void SetupMaterialFromValues(Material& material, const std::vector<float>& values);

  void UpdateTexture();
  void OnChangedCustomSetup() { updateChangedCustomSetup = true; }
  std::string GetResolutionText() const;

private:
  /// All that the texture and its material depend on.
  struct Inputs {
    Vec2 screen;
    float scale = 0;
    eColorSetupMaterial style = eColorSetupMaterial::_none_;
    bool custom = false;

    static Inputs Now();
    bool operator==(const Inputs&) const = default;
  };

  void OnCreated() override { instance = this; }
  void Update() override;
  void DrawThroughQuad();
  void UpdateMaterialParams();
  void DimAgainstSun();
  Material& QuadMaterial() const;

  Inputs built;
  float resolution = 1;
  bool updateChangedCustomSetup = false;
};
