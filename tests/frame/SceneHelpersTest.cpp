/*
 * Runs small scene components inside objects built from XML, and checks what they have done after
 * a given stretch of game time. Where a component has a delay, the test looks shortly before and
 * shortly after it ends, which leaves room for whole frames.
 */
#include "engine/render/Renderer.h"
#include "frame/components/FadeInOut.h"
#include "frame/config/GameConfig.h"
#include "frame/startup/MUI_click_OpenUrl.h"
#include "support/EngineTest.h"

namespace {

using SceneHelpers = EngineTest;

TEST_F(SceneHelpers, AFadeRunsOrIsHeldAndAlwaysEndsUncovered) {
  FadeInOut& fade = Build("<Object><FadeInOut/></Object>")->Require<FadeInOut>();
  EXPECT_EQ(fade.Opacity(), 0);
  fade.FadeOut(2);
  RunSeconds(0.5f);
  // A quarter of the two seconds has passed.
  EXPECT_NEAR(fade.Opacity(), 0.25f, 0.02f);
  // The constant takes over from the running fade. It still holds after 1 second and is gone by
  // 1.6, and the interrupted fade does not come back.
  fade.SetFadeConstVal(0.9f);
  RunSeconds(1);
  EXPECT_FLOAT_EQ(fade.Opacity(), 0.9f);
  RunSeconds(0.6f);
  EXPECT_EQ(fade.Opacity(), 0);
  fade.FadeIn(2);
  RunSeconds(0.5f);
  // Fading in runs from covered to clear: 1 - 0.5 / 2 = 0.75.
  EXPECT_NEAR(fade.Opacity(), 0.75f, 0.02f);
}

TEST_F(SceneHelpers, AMarkerPullsItsParentOverAfterItsDelay) {
  Object* buoy = Build(R"(<Object name="Buoy" pos="1 0 0"><ScaleWhenCreated scale="2"/>
                            <Object name="Marker" pos="0 0 3"><ChangeParentPosition delay="1"/><disableAlert/></Object>
                          </Object>)");
  RunSeconds(0.9f);
  EXPECT_EQ(buoy->Position(), Vec3(1, 0, 0));
  RunSeconds(0.3f);
  // The marker's offset of 3 is doubled by its parent's scale, which gives 6.
  EXPECT_EQ(buoy->Position(), Vec3(1, 0, 6));
  EXPECT_FALSE(buoy->Find("Marker"));
  EXPECT_TRUE(WasLogged("disabled Marker"));
}

TEST_F(SceneHelpers, ALinkTakesItsAddressFromTheConfiguration) {
  Object* link =
      Build(R"(<Object><MUI_click_OpenUrl url="old"/><SetUrlFromGameConfig key="UpdatesLink_Google"/></Object>)");
  RunFrames();
  EXPECT_EQ(link->Require<MUI_click_OpenUrl>().url, GameConfig::GetConfigValue("UpdatesLink_Google"));
}

using TimedEffect = EngineTest;

TEST_F(TimedEffect, HidesEvenItsInactivePartsAndGoesOnTime) {
  // A Ref turns empty when its object is destroyed, which the last check relies on.
  const Ref<Object> effect = Build(R"(<Object name="Effect"><DeleteTimed time="2" hideOnStart="true"/>
                                        <Object name="Spark" active="false"><Renderer mesh="quad"/></Object></Object>)");
  RunSeconds(1.9f);
  ASSERT_TRUE(effect);
  EXPECT_FALSE(effect->Find("Spark")->Require<Renderer>().IsEnabled());
  RunSeconds(0.2f);
  EXPECT_FALSE(effect);
}

}  // namespace
