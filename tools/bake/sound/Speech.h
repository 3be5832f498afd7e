#pragma once

#include "Signal.h"

#include <string>

namespace sound {

struct SpokenLine {
  std::string text;
  std::string voice;  ///< "bosun" or "mate"
  float hertz;        ///< the voice's middle pitch; the mate keeps his own
  float speed;        ///< 1 is the pace of calm reading
  float throat;       ///< above 1 a smaller man speaks, whose every resonance is so many times higher
};

/// Speaks a line with Flite, without the silence before it. Throws for an unknown voice.
Samples Speak(const SpokenLine& line);

}  // namespace sound
