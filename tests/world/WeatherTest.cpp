/*
 * Checks how the wind turns with time, by direct setting and by a host's messages, and how match
 * turns are drawn. A test puts a turn in degrees into weather.change, lets time run, and reads the
 * static windAngle and windDir.
 */
#include "world/weather/Weather.h"

#include <limits>

#include "match/MultiplayerGame.h"
#include "state/Player.h"
#include "support/EngineTest.h"

namespace {

class WeatherTest : public EngineTest {
protected:
  Weather& weather = Build(R"(<Object rot="0 90 0"><Weather/></Object>)")->Require<Weather>();
};

TEST_F(WeatherTest, VeersADegreeASecondButOnlyAThirdAsFarInTheOpenWorld) {
  weather.change = 10;
  RunSeconds(4);
  // The object's rotation starts the wind at 90. Four seconds add 4 degrees, and the next eight
  // stop at 100 since the turn is used up.
  EXPECT_NEAR(Weather::windAngle, 94, 0.1f);
  RunSeconds(8);
  EXPECT_NEAR(Weather::windAngle, 100, 0.01f);

  Player::openWorld = true;
  weather.change = -30;
  RunSeconds(12);
  // A third of -30 is -10, which leads from 100 back to 90, where the wind blows along +x.
  EXPECT_NEAR(Weather::windAngle, 90, 0.05f);
  EXPECT_NEAR(Weather::windDir.x, 1, 1e-3f);
}

TEST_F(WeatherTest, IsSetByWhereTheWindComesFromAndVeersOnFromThere) {
  Weather::SetWindDirection({0, 0, -5});
  // A zero vector has no direction, so the wind set before must stay.
  Weather::SetWindDirection(kZero);
  EXPECT_NEAR(Weather::windDir.z, 1, 1e-5f);
  RunSeconds(3);
  EXPECT_NEAR(Weather::windAngle, 2, 0.01f);
}

TEST_F(WeatherTest, TakesOnlyPlausibleTurnsAndOnlyFromTheHost) {
  constexpr int kHost = 3;
  Object* holder = Object::Create("Match");
  holder->SetActive(false);
  MultiplayerGame::instance = holder->Add<MultiplayerGame>();
  MultiplayerGame::instance->serverPlayerNum = kHost;
  weather.change = 0;
  Weather::OnMultiplayerChangeWeatherWind(5, kHost + 1);
  // Values just past 15 degrees either way, infinity and NaN must leave the pending turn alone.
  for (const float turn : {15.5f, -16.0f, std::numeric_limits<float>::infinity(), std::nanf("")})
    Weather::OnMultiplayerChangeWeatherWind(turn, kHost);
  EXPECT_EQ(weather.change, 0);

  Weather::OnMultiplayerChangeWeatherWind(-15, kHost);
  Weather::OnMultiplayerChangeWeatherWind(4, kHost);
  // The limit of -15 itself is accepted, and turns add up: -15 + 4 = -11.
  EXPECT_EQ(weather.change, -11);
}

TEST_F(WeatherTest, FirstLetsEveryFleetSailAndKeepsShipsAtTheQuayApart) {
  Templates::Spawn("sea/world/Weather");
  constexpr float kWidestNoGoZone = 38;
  for (const float heading : {0, 30, 90, 180}) {
    // Adding 180 gives the side the wind comes from, which must be over 38 degrees off every
    // starting heading.
    EXPECT_GT(std::abs(DeltaAngle(Weather::windAngle + 180, heading)), kWidestNoGoZone) << heading;
  }
  constexpr float kBetweenBerths = 40, kBroadestBeam = 18;
  EXPECT_GT(kBetweenBerths * std::abs(Weather::windDir.x), kBroadestBeam);
}

TEST(MatchWind, DrawsTheSameTurnsEverywhere) {
  uint32_t state = 0;
  EXPECT_NEAR(Weather::NextMatchTurn(state), -14.965f, 0.001f);
  // The draw advances the caller's state, so equal states continue with equal turns.
  EXPECT_EQ(state, 2531011u);
}

}  // namespace
