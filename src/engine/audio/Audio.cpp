#include "engine/audio/Audio.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <cstdlib>
#include <filesystem>
#include <future>
#include <sndfile.hh>

#include "engine/Engine.h"

namespace {

constexpr size_t kMaxVoices = 64;
/// Longer clips are decoded on another thread, and dropped from memory when they stop playing.
constexpr float kShortClipSeconds = 5;
constexpr float kLowestPitch = 0.05f;
constexpr float kDyingSeconds = 1.5f;
/// Between two looks for a sound card that has gone.
constexpr double kSearchSeconds = 3;
/// Leaves room for a broadside over the music, so that the limiter only has to catch a fleet action.
constexpr float kMasterGain = 0.8f;
/// Not every version of OpenAL limits its output unasked.
constexpr ALCint kContextAttributes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};

struct Recording {
  std::vector<short> samples;
  int channels;
  int sampleRate;
};

Recording Decode(const std::string& path) {
  SndfileHandle file(path);
  Recording recording{std::vector<short>(file.frames() * file.channels()), file.channels(), file.samplerate()};
  file.readf(recording.samples.data(), file.frames());
  return recording;
}

using Decoding = std::future<Recording>;

bool IsUnfinished(const Decoding& decoding) {
  return decoding.wait_for(std::chrono::seconds(0)) == std::future_status::timeout;
}

/// Of clips that were stopped before they could start. To drop one is to wait for its end.
std::vector<Decoding> abandoned;

/// A clip's samples on the sound card.
class Buffer {
public:
  explicit Buffer(const Sound& clip)
      : decoding(std::async(clip.seconds > kShortClipSeconds ? std::launch::async : std::launch::deferred, Decode,
                            clip.file)) {
    alGenBuffers(1, &id);
  }
  ~Buffer() {
    alDeleteBuffers(1, &id);
    if (decoding.valid() && IsUnfinished(decoding)) abandoned.push_back(std::move(decoding));
  }

  bool IsReady() {
    if (!decoding.valid()) return true;
    if (IsUnfinished(decoding)) return false;
    const Recording recording = decoding.get();
    alBufferData(id, recording.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, recording.samples.data(),
                 ALsizei(recording.samples.size() * sizeof(short)), recording.sampleRate);
    return true;
  }

  ALuint id = 0;

private:
  Decoding decoding;
};

class Voice {
public:
  Voice(std::shared_ptr<Buffer> buffer, float fromSeconds) : buffer(std::move(buffer)), fromSeconds(fromSeconds) {
    alGenSources(1, &source);
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
  }
  Voice(const Voice&) = delete;
  Voice& operator=(const Voice&) = delete;
  ~Voice() { alDeleteSources(1, &source); }

  void Adjust(const Audio::Mix& newMix) {
    mix = newMix;
    alSourcef(source, AL_GAIN, mix.volume);
    alSourcef(source, AL_PITCH, std::max(mix.pitch, kLowestPitch));
    alSourcei(source, AL_LOOPING, mix.loop);
    // OpenAL looks along -z.
    alSource3f(source, AL_POSITION, mix.direction.x, mix.direction.y, -mix.direction.z);
  }

  void StartIfReady() {
    if (State() != AL_INITIAL || !buffer->IsReady()) return;
    alSourcei(source, AL_BUFFER, ALint(buffer->id));
    alSourcef(source, AL_SEC_OFFSET, fromSeconds);
    alSourcePlay(source);
  }

  void Release() { lossPerSecond = mix.volume / kDyingSeconds; }
  void DieAway(float seconds) {
    if (!lossPerSecond) return;
    mix.volume = std::max(0.0f, mix.volume - *lossPerSecond * seconds);
    alSourcef(source, AL_GAIN, mix.volume);
  }

  bool HasEnded() const { return State() == AL_STOPPED || (lossPerSecond && mix.volume == 0); }
  /// Loops and flat sounds (music, calls) never give way to a new sound.
  bool IsExpendable() const { return !mix.loop && mix.direction != kZero; }

private:
  ALint State() const {
    ALint state = AL_STOPPED;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    return state;
  }

  std::shared_ptr<Buffer> buffer;
  float fromSeconds;
  Audio::Mix mix;
  std::optional<float> lossPerSecond;  ///< Of volume, once released.
  ALuint source = 0;
};

bool HasOwnConfiguration() {
  const auto folder = [](const char* variable) {
    return std::getenv(variable) ? std::getenv(variable) : std::string();
  };
  const std::string home = folder("HOME");
  const std::string settings = folder("XDG_CONFIG_HOME").empty() ? home + "/.config" : folder("XDG_CONFIG_HOME");
  std::error_code unreadable;
  return std::filesystem::exists(home + "/.alsoftrc", unreadable) ||
         std::filesystem::exists(settings + "/alsoft.conf", unreadable);
}

void DestroyContext(ALCcontext* context) {
  alcMakeContextCurrent(nullptr);
  alcDestroyContext(context);
}

struct Card {
  std::shared_ptr<Buffer> BufferOf(const Sound& clip) {
    if (clip.seconds > kShortClipSeconds) return std::make_shared<Buffer>(clip);
    std::shared_ptr<Buffer>& buffer = shortClips[clip.file];
    if (!buffer) buffer = std::make_shared<Buffer>(clip);
    return buffer;
  }

  /// The oldest sound of a battle has mostly died away, and is the least missed.
  bool MakeRoom() {
    if (voices.size() < kMaxVoices) return true;
    const auto oldest = std::ranges::find_if(voices, [](const auto& voice) { return voice.second.IsExpendable(); });
    if (oldest == voices.end()) return false;
    voices.erase(oldest);
    return true;
  }

  /// The sound server may end, or the only card be pulled out.
  bool IsLost() const {
    ALCint connected = ALC_TRUE;
    if (alcIsExtensionPresent(device.get(), "ALC_EXT_disconnect"))
      alcGetIntegerv(device.get(), ALC_CONNECTED, 1, &connected);
    return !connected;
  }

  std::unique_ptr<ALCdevice, decltype(&alcCloseDevice)> device{alcOpenDevice(nullptr), alcCloseDevice};
  std::unique_ptr<ALCcontext, decltype(&DestroyContext)> context{
      device ? alcCreateContext(device.get(), kContextAttributes) : nullptr, DestroyContext};
  std::map<std::string, std::shared_ptr<Buffer>> shortClips;
  std::map<int, Voice> voices;
};

/// Left to itself the library holds on to the device that it began with, and falls silent when that is unplugged. A
/// player's own configuration has the last word.
void FollowTheHeadset() {
  const auto configuration = Content::Locate("settings/openal.conf");
  if (configuration && !HasOwnConfiguration()) setenv("ALSOFT_CONF", configuration->c_str(), false);
}

std::optional<Card> card;
int lastVoice = 0;
int session = 0;
/// When to look for a card in place of a lost one.
std::optional<double> nextSearch;

bool OpenCard() {
  card.emplace();
  if (!card->context || !alcMakeContextCurrent(card->context.get())) {
    card.reset();
    return false;
  }
  alDistanceModel(AL_NONE);
  alListenerf(AL_GAIN, kMasterGain);
  ++session;
  return true;
}

void ReplaceLostCard() {
  if (card && card->IsLost()) {
    Log::Info("Audio: the sound card is gone");
    card.reset();
    nextSearch = Time::Real();
  }
  if (!nextSearch || Time::Real() < *nextSearch) return;
  nextSearch = Time::Real() + kSearchSeconds;
  if (OpenCard()) nextSearch.reset();
}

}  // namespace

namespace Audio {

void Open() {
  FollowTheHeadset();
  if (!OpenCard()) Log::Info("Audio: no sound card; the game will be silent");
}

void Update() {
  ReplaceLostCard();
  if (!card) return;
  std::erase_if(abandoned, std::not_fn(IsUnfinished));
  std::erase_if(card->voices, [](const auto& voice) { return voice.second.HasEnded(); });
  for (auto& [id, voice] : card->voices) {
    voice.StartIfReady();
    voice.DieAway(Time::RealDelta());
  }
}

void Close() {
  card.reset();
  nextSearch.reset();
}

int Session() { return session; }

int Start(const Sound& clip, float fromSeconds, const Mix& mix) {
  if (!card || !card->MakeRoom()) return 0;
  card->voices.try_emplace(++lastVoice, card->BufferOf(clip), fromSeconds).first->second.Adjust(mix);
  return lastVoice;
}

void Adjust(int voice, const Mix& mix) {
  if (!card) return;
  if (const auto found = card->voices.find(voice); found != card->voices.end()) found->second.Adjust(mix);
}

void Stop(int voice) {
  if (card) card->voices.erase(voice);
}

void Release(int voice) {
  if (!card) return;
  if (const auto found = card->voices.find(voice); found != card->voices.end()) found->second.Release();
}

}  // namespace Audio
