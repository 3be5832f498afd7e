/*
 * Samples the sound sources of ShipAudioAmbient at sea and in port, by day and by night, after
 * simulated time has passed.
 */
#include "SeaTest.h"
#include "engine/audio/SoundSource.h"
#include "sea/ambience/ShipAudioAmbient.h"
#include "ui/settings/MUI_data.h"
#include "world/weather/Weather.h"

namespace {

using Ambience = SeaTest;

TEST_F(Ambience, APortIsHeardAtWorkAndTheOpenSeaIsNot) {
  const auto hearsPort = [this] {
    RunSeconds(2);
    return ShipAudioAmbient::instance->portAudio->IsPlaying();
  };
  PutToSea();
  EXPECT_FALSE(hearsPort());
  EnterPort();
  PutToSea();
  EXPECT_TRUE(hearsPort());
  MUI_data::Set(eCheck::soundNature, false);
  EXPECT_FALSE(hearsPort());
}

TEST_F(Ambience, ThePeopleOfAPortAreHeardByDayAndOnlyItsWaterByNight) {
  EnterPort();
  PutToSea();
  for (const bool dark : {false, true}) {
    Weather::dark = dark;
    // Gives sounds begun under the former light time to end before the sampling starts.
    RunSeconds(10);
    std::set<std::string> heard;
    for (int second = 0; second < 60; ++second) {
      RunSeconds(1);
      const SoundSource& work = *ShipAudioAmbient::instance->workAudio;
      if (work.IsPlaying()) heard.insert(work.clip->name);
    }
    // Day needs at least three different clips within the minute; night allows none.
    EXPECT_EQ(heard.size() > 2, !dark);
    EXPECT_EQ(heard.empty(), dark);
    EXPECT_TRUE(ShipAudioAmbient::instance->portAudio->IsPlaying());
  }
}

}  // namespace
