/*
 * Checks sound in two ways: by measuring the content's clips as bare samples, and by letting the
 * engine play into a file and measuring that. Samples() decodes either kind, and Peak() and
 * Decibels() judge what it returns. The recording tests call RecordFromNowOn() before
 * Audio::Open() and read the file after Audio::Close(). The other playing tests open no device and
 * ask the sources themselves what they are doing.
 */
#include <numeric>
#include <sndfile.hh>
#include <thread>

#include "engine/audio/Audio.h"
#include "engine/audio/SoundSource.h"
#include "engine/services/Device.h"
#include "harness/Recording.h"
#include "support/EngineTest.h"

// Starts the sound from within its object's destruction, so a SoundSource must sit beside it.
class LastWords : public Component {
  void OnDestroyed() override { object->Require<SoundSource>().Play(); }
};
COMPONENT(LastWords);

namespace {

using SoundTest = EngineTest;

/// The first channel of a sound file, or another.
std::vector<float> Samples(const std::string& path, int channel = 0) {
  // Frames lie interleaved: in a stereo file channel 1 starts at index 1 and steps by 2. The
  // channel must be below the file's channel count.
  SndfileHandle file(path);
  std::vector<float> frames(file.frames() * file.channels()), samples;
  file.readf(frames.data(), file.frames());
  for (size_t i = channel; i < frames.size(); i += file.channels()) samples.push_back(frames[i]);
  return samples;
}

float Peak(const std::vector<float>& samples) {
  // The samples must not be empty, for minmax has no answer then. A range from -0.9 to 0.5 gives
  // 0.9.
  const auto [least, most] = std::ranges::minmax(samples);
  return std::max(-least, most);
}

/// Where it sounds: a pause between two cries, or after a tune, does not make them softer.
double Decibels(const std::vector<float>& samples) {
  // The mean square is taken over the samples louder than 0.01 alone. A tone that swings between
  // -0.1 and 0.1 has a mean square of 0.01 and so gives -20, however long the silence around it.
  const auto sounding = std::ranges::count_if(samples, [](float sample) { return std::abs(sample) > 0.01f; });
  return 10 * std::log10(std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.0) / double(sounding));
}

TEST_F(SoundTest, EveryBakedClipIsCleanAndOfALevelWithTheOthers) {
  const std::vector<std::string> clips = Content::List("sounds", ".ogg");
  ASSERT_FALSE(clips.empty());
  for (const std::string& clip : clips) {
    SCOPED_TRACE(clip);
    const std::vector<float> samples = Samples(Content::Locate(clip).value());
    const double count = double(samples.size());
    EXPECT_LT(Peak(samples), 0.99f);
    EXPECT_NEAR(Decibels(samples), -21, 11);
    EXPECT_NEAR(std::reduce(samples.begin(), samples.end(), 0.0) / count, 0, 0.01) << "a steady offset";
    // A loop's end meets its start, and any other clip has silence at both.
    EXPECT_NEAR(samples.front(), samples.back(), 0.12f) << "a click";
  }
}

TEST_F(SoundTest, EveryCallIsAsLoudAsTheOthers) {
  for (const std::string& clip : Content::List("sounds/voice", ".ogg")) {
    const std::vector<float> samples = Samples(Content::Locate(clip).value());
    EXPECT_NEAR(Decibels(samples), -15, 2.5) << clip;
  }
}

TEST_F(SoundTest, WeatherAndWaterAreHeardAllAround) {
  for (const char* name : {"wind", "storm", "rain", "water", "port"}) {
    const std::string clip = Sound::Load("nature/" + std::string(name))->file;
    const std::vector<float> left = Samples(clip), right = Samples(clip, 1);
    const auto product = [](const auto& a, const auto& b) {
      return std::inner_product(a.begin(), a.end(), b.begin(), 0.0);
    };
    // This is the correlation of the two sides: 1 if both carry the same signal, near 0 if they
    // are unrelated. A mono recording copied to both sides would fail with 1.
    EXPECT_NEAR(product(left, right) / std::sqrt(product(left, left) * product(right, right)), 0, 0.2) << name;
  }
}

TEST_F(SoundTest, WithoutASoundCardAClipStillTakesItsTimeAlsoInAPause) {
  SoundSource& source = Build(R"(<Object><SoundSource clip="ship/bell" pitch="2"/></Object>)")->Require<SoundSource>();
  Time::SetScale(0);
  // The clip starts one second in and runs at double speed, so a clip of 5 seconds lasts (5 - 1) /
  // 2 = 2 more. The checks fall 0.1 seconds before and after that end, while the time scale is 0.
  source.Play(1);
  RunSeconds((source.clip->seconds - 1) / 2 - 0.1f);
  EXPECT_TRUE(source.IsPlaying());
  RunSeconds(0.2f);
  EXPECT_FALSE(source.IsPlaying());

  source.loop = true;
  source.Play();
  RunSeconds(10);
  EXPECT_TRUE(source.IsPlaying());
  source.object->SetActive(false);
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundTest, ACallMadeWithTheLastBreathHushesNobodyForEver) {
  SoundSource& band = Build(R"(<Object><SoundSource clip="ship/bell"/></Object>)")->Require<SoundSource>();
  // The dying object's source would hush the others to 0.1. That must end with the object, or the
  // band's presence would stay below 1.
  Build(R"(<Object><SoundSource clip="ship/bell" hush="0.1"/><LastWords/></Object>)")->Destroy();
  RunFrames();
  band.Play();
  EXPECT_EQ(band.Presence(), 1);
}

Object* Playing(Object* built) {
  built->Require<SoundSource>().Play();
  return built;
}

/// Gives the file.
std::string RecordFromNowOn() {
  const std::string recording = Device::DataFolder() / "heard.wav";
  PlayIntoFile(recording);
  return recording;
}

TEST_F(SoundTest, ShotsOutliveTheirObjectsAreHeardOnTheirSideAndNeverOverloadTheMix) {
  const std::string recording = RecordFromNowOn();
  // Turned by 90 degrees, the listener looks along +x and has -z on the right, where the shots are
  // fired.
  Build(R"(<Object rot="0 90 0"><SoundListener/></Object>)");
  const auto record = [&](int shots) {
    Audio::Open();
    for (int i = 0; i < shots; ++i)
      Playing(Build(R"(<Object pos="0 0 -30"><SoundSource clip="battle/cannon1"/></Object>)"))->Destroy();
    RunFrames();
    // Real time has to pass here, so that the shots get into the recording before the device
    // closes.
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    Audio::Close();
  };

  record(1);
  const float right = Peak(Samples(recording, 1));
  EXPECT_GT(right, 0.2f);
  EXPECT_GT(right, 2 * Peak(Samples(recording, 0)));

  record(100);
  // One shot alone peaks above 0.2, so a hundred simply added up would reach 20 or more. The mix
  // has to stay between 0.59 and 1.01.
  EXPECT_NEAR(Peak(Samples(recording, 1)), 0.8f, 0.21f);
}

TEST_F(SoundTest, WhatIsPlayingGoesOnWithAnotherSoundCard) {
  const std::string recording = RecordFromNowOn();
  Playing(Build(R"(<Object><SoundSource clip="nature/wind" loop="true"/></Object>)"));
  // The wind is started once, before a device is open, and must be heard from both devices in turn
  // without another Play().
  for (int card = 0; card < 2; ++card) {
    Audio::Open();
    RunSeconds(2);
    // The clip starts with the first frame after another thread has decoded it.
    for (int frame = 0; frame < 20; ++frame) {
      RunFrames();
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    Audio::Close();
    EXPECT_GT(Peak(Samples(recording)), 0.1f) << card;
  }
}

TEST_F(SoundTest, NothingIsHeardOfAShipOnceHerSceneIsLongOver) {
  const std::string recording = RecordFromNowOn();
  const auto recordAfter = [&](float seconds) {
    Audio::Open();
    Playing(Build(R"(<Object><SoundSource clip="battle/explosion_big"/></Object>)"))->Destroy();
    RunSeconds(seconds);
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    Audio::Close();
    std::vector<float> heard = Samples(recording);
    // Keeps the last tenth of the recording, so the start of the explosion does not count. The
    // recording needs ten samples at least, or Peak() would get none.
    heard.erase(heard.begin(), heard.end() - heard.size() / 10);
    return Peak(heard);
  };
  EXPECT_GT(recordAfter(0.1f), 0.01f);
  // After two seconds the end must be wholly silent, not merely faint, hence the exact comparison
  // with 0.
  EXPECT_EQ(recordAfter(2), 0);
}

}  // namespace
