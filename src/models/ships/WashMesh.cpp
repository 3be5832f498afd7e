// The strip of sea along each side of a hull on which wash.glsl draws her bow wave.
#include "models/ships/ShipMeshes.h"

namespace {

constexpr float kStations[] = {1, 0.98f, 0.94f, 0.88f, 0.8f, 0.68f, 0.5f, 0.3f, 0.15f, 0.05f, 0};
/// Hides the inner edge under the hull however she heels.
constexpr float kUnderHullMetres = 1;
constexpr float kAheadOfStemMetres = 1.2f;
/// Metres that the wave runs outward for each metre aft.
constexpr float kDivergence = 0.2f;
/// How far the wave trails astern, as a share of her length.
constexpr float kTrail = 0.3f;

}  // namespace

std::shared_ptr<Mesh> ShipMeshes::Wash(const HullShape& hull) {
  const float stem = hull.Point(1, 0).z, length = stem - hull.Point(0, 0).z;
  std::vector<Vec3> waterline{{0, 0, stem + kAheadOfStemMetres}};
  for (const float station : kStations) waterline.push_back(WithY(hull.Point(station, 0), 0));
  waterline.push_back(waterline.back() - kForward * kTrail * length);

  auto mesh = std::make_shared<Mesh>();
  for (const float side : {1.0f, -1.0f}) {
    float shoulder = 0;
    for (size_t row = 0; row < waterline.size(); ++row) {
      const Vec3 planking = waterline[row];
      const float aft = stem - planking.z;
      // The wave keeps its course where the hull draws in again.
      shoulder = std::max(shoulder, planking.x);
      const float reach = shoulder - planking.x + 0.25f * hull.design.beam + kDivergence * aft;
      const int first = int(mesh->vertices.size());
      for (const float off : {-std::min(kUnderHullMetres, planking.x), reach}) {
        mesh->vertices.push_back(WithX(planking, side * (planking.x + off)));
        mesh->uv.push_back({off, aft});
        // The first row lies in clear water.
        mesh->uv2.push_back({row == 0 ? 1 : off / reach, aft / ((1 + kTrail) * length)});
      }
      if (row == 0) continue;
      for (const int corner : {-2, -1, 1, -2, 1, 0}) mesh->Triangles().push_back(first + corner);
    }
  }
  mesh->Apply();
  return mesh;
}
