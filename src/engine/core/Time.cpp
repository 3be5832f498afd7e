/*
 * Keeps a scaled and a real clock that BeginFrame moves on once a frame, and stops the scaled one
 * while any Hold lives.
 */
#include "engine/core/TimeControl.h"

#include <algorithm>

namespace {

/// After a stall the game slows down rather than leap ahead.
constexpr double kLongestFrameSeconds = 0.2;

double scaledNow = 0;
double realNow = 0;
float scaledDelta = 0;
float realDelta = 0;
float timeScale = 1;
// A count, not a flag, so that overlapping holds end only with the last one.
int holds = 0;
int frame = 0;

}  // namespace

double Time::Now() { return scaledNow; }
float Time::Delta() { return scaledDelta; }
double Time::Real() { return realNow; }
float Time::RealDelta() { return realDelta; }
int Time::Frame() { return frame; }
float Time::Scale() { return IsHeld() ? 0 : timeScale; }
float Time::ChosenScale() { return timeScale; }
void Time::SetScale(float scale) { timeScale = std::max(0.0f, scale); }
Time::Hold::Hold() { ++holds; }
Time::Hold::~Hold() { --holds; }
bool Time::IsHeld() { return holds > 0; }

void Time::BeginFrame(double realSeconds) {
  // A stall of 1.5 s adds 1.5 to the real clock, but both deltas start from 0.2, and the scaled
  // clock gains 0.2 at normal speed.
  const double played = std::min(realSeconds, kLongestFrameSeconds);
  ++frame;
  realNow += realSeconds;
  realDelta = float(played);
  scaledNow += played * Scale();
  scaledDelta = float(played * Scale());
}

void Time::BeginScene() { timeScale = 1; }

void Time::Set(double scaled, double real) {
  scaledNow = scaled;
  realNow = real;
}
