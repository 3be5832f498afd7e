#pragma once

#include "engine/audio/Sound.h"
#include "engine/core/Math.h"

/// The sound card. Until it is opened, and on a machine without one, all of this does nothing.
/// The game plays through `SoundSource`.
namespace Audio {

// For the frame loop.

void Open();
/// Once a frame.
void Update();
void Close();

/// Changes when another sound card is opened. What was playing is then to be started again.
int Session();

// For `SoundSource`. A voice is one playing of a clip; it is gone when that ends, and 0 is none.

struct Mix {
  float volume = 1;
  float pitch = 1;
  bool loop = false;
  /// From the listener; zero is flat.
  Vec3 direction;
};

int Start(const Sound& clip, float fromSeconds, const Mix& mix);
void Adjust(int voice, const Mix& mix);
void Stop(int voice);
/// Lets it die away within a second or two.
void Release(int voice);

}  // namespace Audio
