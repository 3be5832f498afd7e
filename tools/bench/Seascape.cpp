// What sea and sky cost: the first frame, in which the sky is painted, and every frame after it.
#include "Bench.h"
#include "engine/Engine.h"
#include "engine/render/Camera.h"

namespace {

void Measure() {
  Object* eye = Object::Create("Camera");
  eye->SetPosition({0, 25, 0});
  eye->SetEulerAngles({15, 30, 0});
  eye->Add<Camera>()->layers = Layers::Mask("Water");
  const double empty = Bench::Percentile(Bench::TimeFrames(60, true), 0.5);

  const double building = Bench::SecondsOf([] {
    Templates::Spawn("world/Seascape");
    Bench::TimeFrames(1, true);
  });
  Bench::Report("seascape_build_s", building, "s");
  Bench::Report("seascape_frame_ms", Bench::Percentile(Bench::TimeFrames(120, true), 0.5) - empty, "ms");
}

const bool kRegistered = Bench::Add("seascape", App::Display::offscreen, Measure);

}  // namespace
