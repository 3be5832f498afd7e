#include "Bench.h"
#include "engine/Engine.h"

class Stopwatch : public Component {
  void Update() override { seconds += Time::Delta(); }

  float seconds = 0;
};

COMPONENT(Stopwatch);

namespace {

/// The engine's own cost for a frame of 10,000 objects with a per-frame hook.
void Measure() {
  for (int i = 0; i < 10'000; ++i) Object::Create("Stopwatch")->Add<Stopwatch>();
  Bench::Report("objects10k_ms", Bench::Percentile(Bench::TimeFrames(600), 0.5), "ms");
}

const bool kRegistered = Bench::Add("objects", App::Display::none, Measure);

}  // namespace
