// The treasure island, as it is seen on landing.
#include "Bench.h"
#include "engine/Engine.h"

namespace {

/// Until the screen has faded in.
constexpr int kFramesToSettle = 2 * 60;

void Measure() {
  Scene::Load("TreasureIsland");
  Bench::TimeFrames(kFramesToSettle);
  const Bench::Scenery scenery = Bench::DrawScenery(25);
  Bench::Report("island_frame_ms", scenery.frameMilliseconds, "ms");
  Bench::Report("island_triangles", scenery.mostTriangles, "triangles");
}

const bool kRegistered = Bench::Add("island", App::Display::offscreen, Measure);

}  // namespace
