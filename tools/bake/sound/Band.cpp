/*
 * Plays a score through FluidSynth into interleaved stereo samples. Perform turns the notes into
 * key events in order of time, then alternates between rendering up to an event's frame and
 * applying that event. The length of the sample buffer is the clock, so events must not go back in
 * time.
 */
#include "Band.h"

#include <fluidsynth.h>

#include <algorithm>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <string>

namespace sound {
namespace {

constexpr const char* kSoundFont = "/usr/share/sounds/sf2/FluidR3_GM.sf2";
constexpr double kRingOutSeconds = 2;
constexpr int kDrumBank = 128;
constexpr int kVolumeControl = 7;
constexpr int kPanControl = 10;
constexpr int kReverbControl = 91;
constexpr int kReverbSend = 60;

struct KeyEvent {
  size_t frame;
  int channel;
  int key;
  int velocity;  ///< 0 lets the key go

  // The order of the fields matters: at the same frame, channel and key, velocity 0 sorts first,
  // so a repeated note is let go before it is struck again.
  auto operator<=>(const KeyEvent&) const = default;
};

size_t Frame(double seconds) { return static_cast<size_t>(seconds * kSampleRate); }

std::vector<KeyEvent> KeyEvents(const Score& score) {
  std::vector<KeyEvent> events;
  for (const Score::Note& note : score.notes) {
    events.push_back({Frame(note.start), note.player, note.key, note.velocity});
    events.push_back({Frame(note.start + note.length), note.player, note.key, 0});
  }
  std::ranges::sort(events);
  return events;
}

/// A synthesiser with one channel for each player.
class Band {
public:
  explicit Band(const std::vector<Score::Player>& players) {
    // FluidSynth sets up its shared tables with the first synthesiser, unguarded.
    static std::mutex setUp;
    // Held until the constructor ends, so loading the font and seating the players are covered
    // too.
    const std::scoped_lock lock(setUp);
    settings.reset(new_fluid_settings());
    fluid_settings_setnum(settings.get(), "synth.sample-rate", kSampleRate);
    fluid_settings_setint(settings.get(), "synth.dynamic-sample-loading", 1);
    fluid_settings_setint(settings.get(), "synth.lock-memory", 0);
    fluid_settings_setint(settings.get(), "synth.chorus.active", 0);
    fluid_settings_setnum(settings.get(), "synth.reverb.room-size", 0.6);
    fluid_settings_setnum(settings.get(), "synth.reverb.damp", 0.4);
    synth.reset(new_fluid_synth(settings.get()));
    const int font = fluid_synth_sfload(synth.get(), kSoundFont, 0);
    if (font == FLUID_FAILED) throw std::runtime_error(std::string("cannot read ") + kSoundFont);
    // Channels follow the order of the players, so a note's player number serves as its channel.
    for (int channel = 0; const Score::Player& player : players) Seat(player, channel++, font);
  }

  // A note-on with velocity 0 acts as a note-off, so both kinds of event go through here.
  void Press(const KeyEvent& event) { fluid_synth_noteon(synth.get(), event.channel, event.key, event.velocity); }

  // Renders only what is missing: with 2000 samples, or 1000 frames, in the buffer, a target of
  // 1500 adds 500 frames. The target must not lie before the frames already there.
  void PlayUntil(size_t frame, Samples& stereo) {
    const size_t start = stereo.size();
    stereo.resize(2 * frame);
    float* out = stereo.data() + start;
    // Left and right share one buffer, at offsets 0 and 1 with a stride of 2.
    fluid_synth_write_float(synth.get(), static_cast<int>(frame - start / 2), out, 0, 2, out, 1, 2);
  }

private:
  void Seat(const Score::Player& player, int channel, int font) {
    fluid_synth_program_select(synth.get(), channel, font, player.drums ? kDrumBank : 0, player.program);
    fluid_synth_cc(synth.get(), channel, kVolumeControl, player.volume);
    fluid_synth_cc(synth.get(), channel, kPanControl, player.pan);
    fluid_synth_cc(synth.get(), channel, kReverbControl, kReverbSend);
  }

  // Declared before the synthesiser, so it is destroyed after it; the synthesiser uses these
  // settings while it lives.
  std::unique_ptr<fluid_settings_t, decltype(&delete_fluid_settings)> settings{nullptr, delete_fluid_settings};
  std::unique_ptr<fluid_synth_t, decltype(&delete_fluid_synth)> synth{nullptr, delete_fluid_synth};
};

}  // namespace

Samples Perform(const Score& score) {
  Band band(score.players);
  Samples stereo;
  for (const KeyEvent& event : KeyEvents(score)) {
    band.PlayUntil(event.frame, stereo);
    band.Press(event);
  }
  // Leaves time after the last event for releases and reverb to die away.
  band.PlayUntil(stereo.size() / 2 + Frame(kRingOutSeconds), stereo);
  FadeOut(stereo, Frame(kRingOutSeconds));
  return stereo;
}

}  // namespace sound
