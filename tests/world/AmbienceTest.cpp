/*
 * Checks how the light and weather of a scene are chosen and then put into effect.
 * SceneBuilder::AmbientOfTheHour turns the day, the hour and the rain option, or the settings of a
 * match, into the number of a preset; the tests that load a scene then look at Weather, Graphics
 * and the scene's objects. These inputs are shared static state, so they must be set before the
 * question is asked or the scene is loaded.
 */
#include "engine/audio/SoundSource.h"
#include "engine/render/Graphics.h"
#include "match/MultiplayerGame.h"
#include "state/Player.h"
#include "support/EngineTest.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"
#include "world/scene/SceneBuilder.h"
#include "world/weather/Weather.h"

namespace {

class AmbienceTest : public EngineTest {
protected:
  SceneBuilder& LoadSea() {
    Scene::Load("sea");
    RunFrames(20);
    return Scene::Find("SceneBuilder")->Require<SceneBuilder>();
  }
};

TEST_F(AmbienceTest, EveryVoyageBeginsWithAdvice) {
  for (int number = 0; number < 35; ++number) EXPECT_TRUE(Trl::Has(fmt::format("tHint{}", number))) << number;
}

TEST_F(AmbienceTest, CareerFollowsClockCalendarAndRainOption) {
  // The neighbouring hours pin the changes: on day 24 with rain allowed, 5 o'clock gives preset 7
  // and 6 gives 5, while 21 still gives 5 and 22 gives 4.
  const struct {
    int day, hour;
    bool rain;
    int preset;
  } cases[] = {{1, 0, true, 10},  {1, 23, true, 10}, {1, 3, true, 6},   {1, 3, false, 3},
               {24, 12, true, 5}, {20, 12, true, 9}, {22, 12, true, 9}, {24, 12, false, 0},
               {24, 5, true, 7},  {24, 6, true, 5},  {24, 21, true, 5}, {24, 22, true, 4}};
  for (const auto& c : cases) {
    Player::day = c.day;
    Player::hour = c.hour;
    MUI_data::Set(eCheck::rain, c.rain);
    EXPECT_EQ(SceneBuilder::AmbientOfTheHour(), c.preset) << "day " << c.day << ", hour " << c.hour;
  }
}

TEST_F(AmbienceTest, ATreasureIslandHasTheLightOfTheHour) {
  for (const auto& [hour, dark] : {std::pair{13, false}, {23, true}}) {
    Player::hour = hour;
    Scene::Load("TreasureIsland");
    RunFrames(3);
    EXPECT_EQ(Weather::dark, dark) << hour;
  }
}

TEST_F(AmbienceTest, MatchHasItsOwnHourAndWeather) {
  Object* holder = Object::Create("Match");
  holder->SetActive(false);
  MultiplayerGame::instance = holder->Add<MultiplayerGame>();
  MultiplayerGameConfig& config = MultiplayerGame::instance->gameConfig;
  // Rain is off, yet noon gives 9, which the table marks as rainy: a match does not heed this
  // option. The hours 30 and -1 show that values outside a day are accepted too.
  MUI_data::Set(eCheck::rain, false);
  for (const auto& [hour, preset] : {std::pair{12, 9}, {30, 7}, {-1, 10}}) {
    config.hour = hour;
    EXPECT_EQ(SceneBuilder::AmbientOfTheHour(), preset) << hour;
  }
  config.hour = 12;
  config.gameType = eMultiGameType::eMultiGameTypeBattleships;
  EXPECT_EQ(SceneBuilder::AmbientOfTheHour(), 0);
  config.allowStorm = true;
  EXPECT_EQ(SceneBuilder::AmbientOfTheHour(), 5);
}

TEST_F(AmbienceTest, EveryColourStyleHasThePresetBeforeItsNumber) {
  const auto presets = ReadTable<Ambient>("ambience");
  ASSERT_EQ(int(presets.size()), int(eColorSetupMaterial::num) - 1);
  for (int i = 0; i < int(presets.size()); ++i) {
    // Styles count from one and presets from zero, so index 6 holds the preset of style 7.
    EXPECT_EQ(int(presets[i].colorSetupMaterial), i + 1);
    EXPECT_EQ(presets[i].rain, i == 5 || i == 8 || i == 9) << i;
  }
}

TEST_F(AmbienceTest, ForcedStyleHoldsForOneLoadAndTheSkyIsStruck) {
  MUI_data::Load();
  Player::Init();
  Player::day = 24;
  Player::hour = 12;
  SceneBuilder::forceNextLoadColorSetup = eColorSetupMaterial::starry_night;
  const Ambient night = LoadSea().ambient[6];
  EXPECT_TRUE(Weather::dark && !Weather::storm);
  EXPECT_NEAR(Weather::sunDir.y, -std::sin(night.sunAngleV * kDegToRad), 1e-3f);
  EXPECT_EQ(Graphics::globals.GetFloat("_FogLength"), float(night.fogEnd - night.fogStart));
  EXPECT_FALSE(Scene::Find("Rain"));

  // The forced style was used up by the first load, so day 24 at noon decides again and gives
  // preset 5, which brings rain.
  EXPECT_EQ(LoadSea().ambientType, 5);
  EXPECT_EQ(Weather::windStrength, 1.2f);
  ASSERT_TRUE(Scene::Find("Rain"));
  EXPECT_TRUE(Scene::Find("Rain")->Find("Patter")->Require<SoundSource>().IsPlaying());
  for (const char* prop : {"Clouds", "Dome", "Stars", "Cloud", "Cirrus"}) EXPECT_FALSE(Scene::Find(prop)) << prop;
}

}  // namespace
