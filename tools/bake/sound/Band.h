#pragma once

#include "Score.h"
#include "Signal.h"

namespace sound {

/// Plays a score with FluidSynth and the system's General MIDI sound font. The result is stereo,
/// left and right in turn. Throws std::runtime_error when there is no sound font.
Samples Perform(const Score& score);

}  // namespace sound
