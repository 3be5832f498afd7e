/*
 * Blanks semicolons and commas out of text for the save, and draws ids from the clock.
 */
#include "state/player/SaveFields.h"

std::string WithoutSeparators(std::string text) {
  std::ranges::replace(text, ';', ' ');
  std::ranges::replace(text, ',', ' ');
  return text;
}

// Goes through 64 bits because a float too large for int has no defined conversion.
int DrawClockUID(int ticksPerSecond, float fraction) { return int(int64_t((Time::Now() + fraction) * ticksPerSecond)); }

int DrawReplacementShipUID() { return int(int64_t(DrawClockUID(10000)) + 100000); }
