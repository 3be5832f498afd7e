#include "state/player/SaveFields.h"

std::string WithoutSeparators(std::string text) {
  std::ranges::replace(text, ';', ' ');
  std::ranges::replace(text, ',', ' ');
  return text;
}

int DrawClockUID(int ticksPerSecond) { return int(int64_t((Time::Now() + Random::Value()) * ticksPerSecond)); }

int DrawReplacementShipUID() { return int(int64_t(DrawClockUID(10000)) + 100000); }
