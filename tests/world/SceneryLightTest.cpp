// Reflections and shadows, drawn for real with the materials of sea and land.

#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "support/EngineTest.h"

namespace {

/// The camera and the sun both look along +z.
class SceneryLightTest : public EngineTest {
protected:
  SceneryLightTest() : EngineTest(App::Display::offscreen) {
    Screen::SetResolution(100, 100, false);
    // With the camera at (0, 6, -30), the points tested on the plane z = 0 are 30 units away.
    Build(R"(<Object tag="MainCamera" pos="0 6 -30"><Camera/><Light type="directional"/></Object>)");
  }

  // Takes a point on the plane z = 0 in world units and captures afresh per call, so a change to
  // the scene shows in the next reading.
  float RedAt(float x, float y) {
    const Vec3 pixel = Camera::Main()->WorldToScreen({x, y, 0});
    return Graphics::Capture()->GetPixel(int(pixel.x), int(pixel.y)).r;
  }

  Object& Quad(std::string_view placement, std::string_view look) {
    return *Build(fmt::format(R"(<Object {}><Renderer mesh="quad" {}/></Object>)", placement, look));
  }
};

}  // namespace

TEST_F(SceneryLightTest, TheWaterMirrorsWhatStandsAboveItAndNothingBelow) {
  Build(R"(<Object><Renderer mesh="sea-low" material="sea/high"/><WaterMirror/></Object>)");
  Build(R"(<Object pos="0 -1 0" scale="500 1 500"><Renderer mesh="plane" material="sea/bottom"/></Object>)");
  const std::string_view red = R"(material="unlit" color="1 0 0" set="_Mirrored: 1")";
  Quad(R"(pos="-8 6" scale="8 12 1")", red);
  // Sunk between the mirrored eye and the surface.
  Quad(R"(pos="4 -2 -15" scale="4 1.8 1")", red);
  // The line of sight to (-8, -6) meets the water halfway, at z = -15, and bounces up to (-8, 6),
  // the centre of the red quad.
  EXPECT_GT(RedAt(-8, -6), RedAt(0, -6) + 0.15f);
  // From the mirrored eye at (0, -6, -30), the line to (8, 2, 0) runs through (4, -2, -15), the
  // sunken quad's centre, so a reflection that drew it would turn red here.
  EXPECT_LT(RedAt(8, -2), RedAt(0, -2) + 0.1f);
}

TEST_F(SceneryLightTest, AStillShadowFollowsItsCasterAndGoesWithIt) {
  Build("<Object><SunShadows/></Object>");
  Quad(R"(scale="30")", R"(material="land/town")");
  Object& caster = Quad(R"(pos="-6 11 -12" scale="4")", R"(material="land/town")");
  // Seen from the camera, the caster's centre covers (-10, 14.3) of the wall, away from the
  // sampled point, so the darkness read is its shadow.
  EXPECT_LT(RedAt(-6, 7.8f), RedAt(6, 7.8f) - 0.2f);
  caster.Move({12, 0, 0});
  EXPECT_GT(RedAt(-6, 7.8f), RedAt(6, 7.8f) + 0.2f);
  caster.SetActive(false);
  EXPECT_NEAR(RedAt(-6, 7.8f), RedAt(6, 7.8f), 0.05f);
}
