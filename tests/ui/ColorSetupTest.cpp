/*
 * Checks when the camera draws into a texture and how the colour settings reach the material that
 * shows it. The fixture builds a main camera and the ColorSetup template. Each test on it changes
 * settings, runs a frame so that they take effect, and then reads the camera's target or the
 * picture's material.
 */
#include "ui/colour/ColorSetup.h"

#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "support/EngineTest.h"
#include "ui/colour/Window_CustomColorFX.h"
#include "ui/input/MUI_Input.h"
#include "ui/settings/MUI_data.h"
#include "ui/widgets/MUI_Slider.h"
#include "world/weather/Weather.h"

namespace {

class ColorSetupTest : public EngineTest {
protected:
  ColorSetupTest() {
    MUI_data::Init();
    Weather::colorSetupMaterial = eColorSetupMaterial::dark_storm;
    camera = Build(R"(<Object tag="MainCamera"><Camera/></Object>)")->Get<Camera>();
    picture = Build(R"(<Use template="ColorSetup"/>)")->GetInChildren<Renderer>(true);
  }

  Ref<Camera> camera;
  Ref<Renderer> picture;
};

TEST_F(ColorSetupTest, ATextureIsUsedOnlyWhenItServes) {
  RunFrames();
  // At full resolution and without grading, the camera draws straight to the screen.
  EXPECT_FALSE(camera->target || picture->object->IsActive());

  MUI_data::SetFloat(eSlider::resolution, 0);
  RunFrames();
  ASSERT_TRUE(camera->target);
  EXPECT_EQ(camera->target->Height(), 360);
  // The input code is told the same factor as the picture, and gets 1 back once the texture is
  // gone.
  EXPECT_EQ(MUI_Input::camera2ResolutionMul, 0.5f);
  EXPECT_EQ(picture->SharedMaterial()->name, "COLOR_STYLE/_none_");

  MUI_data::SetFloat(eSlider::resolution, 1);
  RunFrames();
  EXPECT_FALSE(camera->target);
  EXPECT_EQ(MUI_Input::camera2ResolutionMul, 1);

  // The lowest setting is not a fixed half: 500 gives 0.64, which leaves 320, and 400 is not
  // reduced at all.
  EXPECT_FLOAT_EQ(ColorSetup::RenderScale(0, 500), 0.64f);
  EXPECT_EQ(ColorSetup::RenderScale(0, 400), 1);
}

TEST_F(ColorSetupTest, ASliderGradesThePictureButNotTheBuiltInStyle) {
  for (eCheck option :
       {eCheck::useColorSetup, eCheck::useCustomColorSetup, eCheck::customColorSetupSeparateTimeOfDays}) {
    MUI_data::Set(option, true);
  }
  const std::vector<float> builtIn = ColorSetup::GetColorSetupValuesFromStyle(Weather::colorSetupMaterial);
  auto& window = Build(R"(<Use template="settings/Colours"/>)")->Require<Window_CustomColorFX>();
  RunFrames();
  ASSERT_EQ(window.sliders.size(), ColorSetup::kValueCount);

  // Value 6 is the one the material calls Rs, as the check after the reset shows.
  MUI_Slider* redShadows = window.sliders[6];
  redShadows->valChangedCallback(redShadows, 0.5f, 0.25f);
  RunFrames();
  EXPECT_FLOAT_EQ(picture->SharedMaterial()->GetFloat("Rs"), -0.1f);
  // The edit must land in the player's own values. ResetToDefault needs the built-in ones
  // untouched to return to them.
  EXPECT_EQ(ColorSetup::GetColorSetupValuesFromStyle(Weather::colorSetupMaterial), builtIn);

  window.ResetToDefault();
  RunFrames();
  EXPECT_EQ(picture->SharedMaterial()->GetFloat("Rs"), builtIn[6]);
}

TEST_F(ColorSetupTest, AShortStoredListLeavesTheStyleAlone) {
  for (eCheck option :
       {eCheck::useColorSetup, eCheck::useCustomColorSetup, eCheck::customColorSetupSeparateTimeOfDays}) {
    MUI_data::Set(option, true);
  }
  // Just the number of rows is short; each row has its full count of values.
  MUI_data::customColorSetup.assign(5, std::vector<float>(ColorSetup::kValueCount));
  RunFrames();
  EXPECT_EQ(picture->SharedMaterial()->GetFloat("Rh"), 1);
}

TEST(CustomColorFXTest, TimesOfDayGoRoundTheClock) {
  using enum eColorSetupMaterial;
  EXPECT_EQ(Window_CustomColorFX::StepTimeOfDay(starry_night, 1), sunrise_on_the_horizon);
  EXPECT_EQ(Window_CustomColorFX::StepTimeOfDay(sunrise_on_the_horizon, -1), starry_night);
  // Going back from _none_ ends at the same place as going back from sunrise, so _none_ is not a
  // stop on the way round.
  EXPECT_EQ(Window_CustomColorFX::StepTimeOfDay(_none_, -1), starry_night);
}

}  // namespace
