#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/App.h"

/// Measurements, each run in a process of its own with a fresh engine.
namespace Bench {

/// Returns true, so that a source file can call it in the initialiser of a constant.
bool Add(const char* name, App::Display display, void (*measure)());

/// Prints one "name value unit" line.
void Report(std::string_view name, double value, std::string_view unit);

double SecondsOf(const std::function<void()>& work);
/// Runs frames of a sixtieth of a second and returns how many milliseconds each took.
std::vector<double> TimeFrames(int count, bool draw = false);

/// What it takes to draw a sea scene.
struct Scenery {
  double frameMilliseconds = 0;
  int mostDrawCalls = 0, mostTriangles = 0;
};
/// Draws so many full cycles: the sea's mirror and the shadows are not drawn anew in every frame.
Scenery DrawScenery(int cycles);
/// The most memory that this process has held so far.
double PeakMegabytes();
/// `fraction` 0.5 is the median.
double Percentile(std::vector<double> samples, double fraction);

}  // namespace Bench
