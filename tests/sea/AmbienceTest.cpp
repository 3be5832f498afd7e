#include "SeaTest.h"
#include "engine/audio/SoundSource.h"
#include "sea/ambience/ShipAudioAmbient.h"
#include "ui/settings/MUI_data.h"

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

}  // namespace
