#include "engine/core/Time.h"

#include <algorithm>

namespace {

/// After a stall the game slows down rather than leap ahead.
constexpr double kLongestFrameSeconds = 0.2;

double scaledNow = 0;
double realNow = 0;
float scaledDelta = 0;
float realDelta = 0;
float timeScale = 1;
int frame = 0;

}  // namespace

float Time::Now() { return float(scaledNow); }
float Time::Delta() { return scaledDelta; }
float Time::Real() { return float(realNow); }
float Time::RealDelta() { return realDelta; }
int Time::Frame() { return frame; }
float Time::Scale() { return timeScale; }
void Time::SetScale(float scale) { timeScale = std::max(0.0f, scale); }
double Time::PreciseNow() { return scaledNow; }
double Time::PreciseReal() { return realNow; }

void Time::BeginFrame(double realSeconds) {
  const double played = std::min(realSeconds, kLongestFrameSeconds);
  ++frame;
  realNow += realSeconds;
  realDelta = float(played);
  scaledNow += played * timeScale;
  scaledDelta = float(played * timeScale);
}

void Time::Set(double scaled, double real) {
  scaledNow = scaled;
  realNow = real;
}
