// Prints the game's performance figures. Arguments pick benchmarks by name; without any, all are run.
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>

#include "Bench.h"
#include "engine/Engine.h"
#include "engine/Sandbox.h"
#include "engine/render/Graphics.h"

namespace {

struct Benchmark {
  App::Display display;
  void (*measure)();
};

// Lives in a function so that it is made on first use: other source files call Add while their
// constants are initialised, in no fixed order and before main.
std::map<std::string, Benchmark>& Registered() {
  static std::map<std::string, Benchmark> benchmarks;
  return benchmarks;
}

// The child leaves through std::exit, which does not destroy locals, so only the parent destroys
// the sandbox, after the wait. A measurement that throws or crashes ends the child with a nonzero
// status, which counts as failure, as does a failed fork.
bool RunInOwnProcess(const Benchmark& benchmark) {
  const Sandbox sandbox;
  const pid_t child = fork();
  if (child == 0) {
    Log::SetPrintLevel(Log::Level::error);
    App::Open({.display = benchmark.display, .arguments = {"galleonix"}});
    benchmark.measure();
    App::Close();
    std::exit(EXIT_SUCCESS);
  }
  int status = 0;
  return child > 0 && waitpid(child, &status, 0) == child && status == 0;
}

}  // namespace

// Gives false for a name already taken; in a chain of && the benchmarks after it are then not
// added.
bool Bench::Add(const char* name, App::Display display, void (*measure)()) {
  return Registered().emplace(name, Benchmark{display, measure}).second;
}

void Bench::Report(std::string_view name, double value, std::string_view unit) {
  fmt::print("{} {:.{}f} {}\n", name, value, value < 100 ? 3 : 0, unit);
  // Keeps the figure even if the process aborts later, which would drop buffered output.
  std::fflush(stdout);
}

double Bench::SecondsOf(const std::function<void()>& work) {
  const auto begun = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count();
}

std::vector<double> Bench::TimeFrames(int count, bool draw) {
  std::vector<double> milliseconds;
  for (int i = 0; i < count; ++i) milliseconds.push_back(1000 * SecondsOf([&] { App::Step(1.0 / 60, draw); }));
  return milliseconds;
}

// Averages each cycle of four frames, so that every sample holds the same share of the occasional
// work, and takes the median of the averages. The counts are the highest of any single frame.
Bench::Scenery Bench::DrawScenery(int cycles) {
  constexpr int kFramesInCycle = 4;
  Scenery scenery;
  std::vector<double> means;
  for (int cycle = 0; cycle < cycles; ++cycle) {
    double sum = 0;
    for (int frame = 0; frame < kFramesInCycle; ++frame) {
      sum += TimeFrames(1, true).front();
      scenery.mostDrawCalls = std::max(scenery.mostDrawCalls, Graphics::LastFrame().drawCalls);
      scenery.mostTriangles = std::max(scenery.mostTriangles, Graphics::LastFrame().triangles);
    }
    means.push_back(sum / kFramesInCycle);
  }
  scenery.frameMilliseconds = Percentile(means, 0.5);
  return scenery;
}

double Bench::PeakMegabytes() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  // Linux gives ru_maxrss in kilobytes.
  return double(usage.ru_maxrss) / 1024;
}

double Bench::Percentile(std::vector<double> samples, double fraction) {
  std::ranges::sort(samples);
  // Rounds the index down: of 1,800 samples 0.99 picks index 1781, and of four 0.5 picks the
  // second smallest.
  return samples.at(size_t(fraction * double(samples.size() - 1)));
}

int main(int argc, char** argv) {
  const std::set<std::string> wanted(argv + 1, argv + argc);
  int status = EXIT_SUCCESS;
  // A failure does not keep the rest from running, but makes the exit status nonzero.
  for (const auto& [name, benchmark] : Registered()) {
    if ((wanted.empty() || wanted.contains(name)) && !RunInOwnProcess(benchmark)) {
      fmt::print(stderr, "the benchmark {} failed\n", name);
      status = EXIT_FAILURE;
    }
  }
  return status;
}
