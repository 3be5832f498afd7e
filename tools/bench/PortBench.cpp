#include "Bench.h"
#include "engine/Engine.h"
#include "state/Player.h"
#include "ui/settings/MUI_data.h"
#include "world/palms/PalmGenerator.h"

namespace {

constexpr int kCapital = 106;
constexpr int kFleet[] = {304, 951, 1151, 1151, 1981};
constexpr int kMostLoadingFrames = 120;
/// Until the screen has faded in and the camera has come to rest.
constexpr int kFramesToSettle = 8 * 60;

/// The palms are the last thing that a port gets.
bool IsPlanted() {
  const auto* palms = Scene::FindComponent<PalmGenerator>();
  return palms && palms->showNum > 0;
}

/// From setting sail until the largest kind of town is on the screen with five ships, at the highest quality.
void Measure() {
  Player::Init();
  MUI_data::SetFloat(eSlider::graphicsQuality, 1);
  Scene::Load("sea");
  Bench::TimeFrames(30, true);

  Player::area = kCapital;
  for (const int type : kFleet) Player::AddShip(type);
  const double seconds = Bench::SecondsOf([] {
    Scene::Load("sea");
    Bench::TimeFrames(1, true);
    for (int frame = 0; !IsPlanted(); ++frame) {
      if (frame == kMostLoadingFrames) throw std::runtime_error("the port was never finished");
      Bench::TimeFrames(1, true);
    }
  });
  Bench::Report("port_load_s", seconds, "s");
  Bench::TimeFrames(kFramesToSettle);
  const Bench::Scenery scenery = Bench::DrawScenery(20);
  Bench::Report("port_frame_ms", scenery.frameMilliseconds, "ms");
  Bench::Report("port_triangles", scenery.mostTriangles, "triangles");
}

const bool kRegistered = Bench::Add("port", App::Display::offscreen, Measure);

}  // namespace
