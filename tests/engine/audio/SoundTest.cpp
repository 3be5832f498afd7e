#include <cstdlib>
#include <fstream>
#include <sndfile.hh>
#include <thread>

#include "engine/audio/Audio.h"
#include "engine/audio/SoundSource.h"
#include "engine/services/Device.h"
#include "support/EngineTest.h"

namespace {

using SoundTest = EngineTest;

/// The loudest sample of each channel.
std::vector<float> Peaks(const std::string& path) {
  SndfileHandle file(path);
  std::vector<float> samples(file.frames() * file.channels());
  file.readf(samples.data(), file.frames());
  std::vector<float> peaks(file.channels());
  for (size_t i = 0; i < samples.size(); ++i)
    peaks[i % peaks.size()] = std::max(peaks[i % peaks.size()], std::abs(samples[i]));
  return peaks;
}

TEST_F(SoundTest, NoBakedClipIsSilentOrClips) {
  const std::vector<std::string> clips = Content::List("sounds", ".ogg");
  ASSERT_FALSE(clips.empty());
  for (const std::string& clip : clips) {
    const float peak = std::ranges::max(Peaks(Content::Locate(clip).value()));
    EXPECT_GT(peak, 0.1f) << clip;
    EXPECT_LT(peak, 0.99f) << clip;
  }
}

TEST_F(SoundTest, WithoutASoundCardAClipStillTakesItsTimeAlsoInAPause) {
  SoundSource& source = Build(R"(<Object><SoundSource clip="ship/bell" pitch="2"/></Object>)")->Require<SoundSource>();
  Time::SetScale(0);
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

TEST_F(SoundTest, AShotToStarboardIsHeardOnTheRightAndOutlivesItsObject) {
  // OpenAL can play into a file in place of a sound card.
  const std::string recording = Device::DataFolder() / "heard.wav";
  const std::string configuration = Device::DataFolder() / "openal.conf";
  std::ofstream(configuration) << "[general]\ndrivers=wave\nchannels=stereo\n[wave]\nfile=" << recording << '\n';
  setenv("ALSOFT_CONF", configuration.c_str(), 1);
  unsetenv("ALSOFT_DRIVERS");
  Audio::Open();

  Build(R"(<Object rot="0 90 0"><SoundListener/></Object>)");
  Build(R"(<Object pos="0 0 -30"><SoundSource clip="battle/cannon1" playOnEnable="true"/></Object>)")->Destroy();
  RunFrames();
  std::this_thread::sleep_for(std::chrono::milliseconds(500));
  Audio::Close();

  const std::vector<float> peaks = Peaks(recording);
  ASSERT_EQ(peaks.size(), 2u);
  EXPECT_GT(peaks[1], 0.2f);
  EXPECT_GT(peaks[1], 2 * peaks[0]);
}

}  // namespace
