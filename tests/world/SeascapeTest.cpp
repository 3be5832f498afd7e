/*
 * Checks the sea's quality levels, drift and bottom, its steadiness when the world is shifted, and
 * the diffuse light computed from a sky. The sea tests spawn templates, change static settings
 * such as the quality slider, the storm or the time scale, and read the objects afterwards, in
 * most cases once frames have run. The picture test compares captures, and the last two call the
 * cube map functions directly on tiny maps.
 */
#include "engine/render/Graphics.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "sea/camera/CameraMovement.h"
#include "support/EngineTest.h"
#include "ui/settings/MUI_data.h"
#include "world/quality/Quality.h"
#include "world/quality/TestShader.h"
#include "world/sea/SeaBottom.h"
#include "world/sky/ComputeDiffuseEnvironmentMap.h"
#include "world/weather/Weather.h"

namespace {

using SeascapeTest = EngineTest;

TEST_F(SeascapeTest, QualitySliderChangesTheSeaAtOnce) {
  const Quality& quality = Templates::Spawn("sea/world/Seascape")->Require<Quality>();
  const Renderer& sea = quality.sea->Require<Renderer>();
  // The sliders 0.5 and 0.51 lie on either side of the step to the better material and glitter,
  // and waves are expected from 0.81. A basic driver changes the material's name but neither of
  // the other two.
  const struct {
    float slider;
    bool basicDriver;
    const char* material;
    bool glitter, waves;
  } cases[] = {{0.5f, false, "sea/low", false, false},
               {0.51f, false, "sea/high", true, false},
               {0.81f, false, "sea/high", true, true},
               {0.2f, true, "sea/low-basic", false, false},
               {1, true, "sea/high-basic", true, true}};
  for (const auto& c : cases) {
    TestShader::useMaliFix = c.basicDriver;
    MUI_data::SetFloat(eSlider::graphicsQuality, c.slider);
    RunFrames();
    EXPECT_EQ(sea.SharedMaterial()->name, c.material);
    EXPECT_EQ(quality.seaSpecular->IsActive(), c.glitter) << c.slider;
    EXPECT_EQ(sea.mesh, c.waves ? quality.seaMeshHi : quality.seaMeshLo) << c.slider;
  }
}

TEST_F(SeascapeTest, SeaDriftsWithinItsTileAndStandsStillInAPause) {
  MUI_data::SetFloat(eSlider::graphicsQuality, 1);
  const Object& sea = *Templates::Spawn("sea/world/Seascape")->Find("Sea");
  RunSeconds(52);
  // A drift without wrapping would have carried the sea on; it has to be back near the start of
  // its tile.
  EXPECT_NEAR(sea.Position().x, 2, 0.1f);

  const float clock = Graphics::globals.GetFloat("_SeaTime");
  Time::SetScale(0);
  RunFrames(30);
  EXPECT_EQ(Graphics::globals.GetFloat("_SeaTime"), clock);
}

TEST_F(SeascapeTest, BottomStaysUnderTheTroughsOfAStorm) {
  Templates::Spawn("world/Waters");
  SeaBottom::UpdateY(-0.5f);
  EXPECT_EQ(SeaBottom::t->Position().y, -0.5f);
  // In a storm the bottom is held at -4 or lower: a request for -0.5 gives -4, while -10 is
  // already deep enough and stays.
  Weather::SetStorm(true);
  SeaBottom::UpdateY(-0.5f);
  EXPECT_EQ(SeaBottom::t->Position().y, -4);
  SeaBottom::UpdateY(-10);
  EXPECT_EQ(SeaBottom::t->Position().y, -10);
}

class SeascapePictureTest : public EngineTest {
protected:
  SeascapePictureTest() : EngineTest(App::Display::offscreen) { Screen::SetResolution(320, 180, false); }

  // Averages the difference in green per pixel. Both textures must have the same size, since the
  // loops follow the first.
  static float MeanDifference(const Texture& a, const Texture& b) {
    float sum = 0;
    for (int y = 0; y < a.Height(); ++y) {
      for (int x = 0; x < a.Width(); ++x) sum += std::abs(a.GetPixel(x, y).g - b.GetPixel(x, y).g);
    }
    return sum / float(a.Width() * a.Height());
  }
};

TEST_F(SeascapePictureTest, NothingJumpsWhenTheWorldIsShifted) {
  Object& world = *Build(R"(<Object>
    <Use template="world/Seascape"/>
    <Object pos="0 25 0" rot="20 30 0"><Camera layers="Water"/></Object>
  </Object>)");
  // Stopped time keeps the waves from moving, so the captures differ through the shift alone.
  Time::SetScale(0);
  CameraMovement::worldOffset = {100, 0, 4000};
  RunFrames(3);
  const auto before = Graphics::Capture();

  // Both coordinates of the sea's origin wrap.
  const Vec3 shift(-351, 0, 163);
  world.Move(shift);
  // Moving the world without telling the sea must show, or the comparison below would prove
  // nothing.
  EXPECT_GT(MeanDifference(*before, *Graphics::Capture()), 0.01f);
  // The offset takes up the same shift as the world, and a frame has to run before the sea follows
  // it.
  CameraMovement::worldOffset += shift;
  RunFrames();
  EXPECT_LT(MeanDifference(*before, *Graphics::Capture()), 0.001f);
}

TEST(DiffuseSky, ComesFromTheSideThatIsFacedAndTheSunOutweighsTheRest) {
  constexpr int kTop = 2, kBottom = 3;
  const auto lightWith = [](Color overhead, int face) {
    CubeMap sky(3);
    // Walks the texels of the 3 x 3 faces with one counter: i = 14 is face 1, x = 2, y = 1.
    for (int i = 0; i < 9 * CubeMap::kFaceCount; ++i) sky.SetPixel(i / 9, i % 3, i / 3 % 3, kBlack);
    sky.SetPixel(kTop, 1, 1, overhead);
    return ComputeDiffuseEnvironmentMap::computeFilteredCubeMap(sky)->GetPixel(face, 1, 1).g;
  };
  EXPECT_EQ(lightWith(kWhite, kBottom), 0);
  // Green is 1 in both skies, yet the slightly tinted texel gives 0.14 and the white one 0.76, so
  // full white is weighted as the sun.
  EXPECT_NEAR(lightWith(Rgb(0.9f, 1, 1), kTop), 0.14f, 0.02f);
  EXPECT_NEAR(lightWith(kWhite, kTop), 0.76f, 0.03f);
}

TEST(SkyLightSeams, TheTexelsThatMeetGetTheirMean) {
  CubeMap sky(2);
  for (int face = 0; face < 3; ++face) sky.SetPixel(face, 1, 0, face == 0 ? kWhite : kBlack);
  // The triples are face, x and y. White and black at the edge become 0.5 each, and the corner
  // then gives (0.5 + 0.5 + 0) / 3 = 0.33.
  ComputeDiffuseEnvironmentMap::setFaceAverage(sky, {0, 1, 0}, {1, 1, 0});
  for (const int face : {0, 1}) EXPECT_NEAR(sky.GetPixel(face, 1, 0).g, 0.5f, 0.01f);
  ComputeDiffuseEnvironmentMap::setCornerAverage(sky, {0, 1, 0}, {1, 1, 0}, {2, 1, 0});
  for (const int face : {0, 1, 2}) EXPECT_NEAR(sky.GetPixel(face, 1, 0).g, 0.33f, 0.01f);
}

}  // namespace
