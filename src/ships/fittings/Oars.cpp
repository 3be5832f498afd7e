/*
 * Animates all the oars of a galley as one mesh. The start builds it from two copies of the oar
 * for each thole, and `Pose` rewrites its vertices in place, bench by bench, starboard before
 * port.
 */
#include "ships/fittings/Oars.h"

#include "engine/render/MeshBuilder.h"
#include "engine/render/Renderer.h"
#include "sea/camera/CameraMovement.h"
#include "ships/Ship.h"

COMPONENT(Oars, FIELDS(oar, tholes, dipDegrees));

namespace {

constexpr float kRowsAboveSpeed = 0.4f;  // metres a second
constexpr float kStrokeSeconds = 2.8f;
constexpr float kSweepDegrees = 24;
constexpr float kLiftDegrees = 8;
/// Each bench follows the one abaft it by a moment.
constexpr float kLagRadians = 0.035f;

}  // namespace

void Oars::Start() {
  ship = object->GetInParents<Ship>();
  MeshBuilder both;
  for (size_t i = 0; i < 2 * tholes.size(); ++i) both.Append(*oar);
  banks = object->Require<Renderer>().mesh = both.Build();
  Pose();
}

void Oars::Update() {
  const bool rowing = ship && ship->IsAlive() && ship->currentSpeed > kRowsAboveSpeed;
  if (!rowing && effort == 0) return;
  effort = MoveTowards(effort, rowing ? 1.0f : 0.0f, Time::Delta() / kStrokeSeconds);
  stroke = Repeat(stroke + 2 * kPi * Time::Delta() / kStrokeSeconds, 2 * kPi);
  // The pose at zero effort is applied at any distance, or a far galley's oars would freeze in
  // mid-stroke.
  if (effort == 0 || !CameraMovement::LOD(object->Position())) Pose();
}

void Oars::Pose() {
  size_t vertex = 0;
  for (size_t bench = 0; bench < tholes.size(); ++bench) {
    const float phase = stroke - kLagRadians * float(bench);
    const float aft = effort * kSweepDegrees * std::sin(phase);
    // With a dip of 20, a full stroke holds the blade at 20 degrees while the cosine is at least
    // 0.5 and lifts it to 7.2 on the return. At rest it lies at 12.
    const float dip = dipDegrees - kLiftDegrees * (1 - effort * Clamp(2 * std::cos(phase), -0.6f, 1));
    for (const float side : {1.0f, -1.0f}) {
      // With 24 degrees aft this yaws the starboard oar by 24 and the port oar by 156, its mirror
      // image.
      const Quat turn = Euler(0, 90 - side * (90 - aft), 0) * Euler(0, 0, -dip);
      for (size_t i = 0; i < oar->vertices.size(); ++i, ++vertex) {
        banks->vertices[vertex] = WithX(tholes[bench], side * tholes[bench].x) + turn * oar->vertices[i];
        banks->normals[vertex] = turn * oar->normals[i];
      }
    }
  }
  banks->Apply();
}
