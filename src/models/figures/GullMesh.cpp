// A gull, larger than life so that it can be seen from a ship's length away. It flies along -x.
#include "engine/Engine.h"
#include "engine/render/MeshBuilder.h"

namespace {

constexpr Color kPlumage = Hex(0xFFFFFF);
constexpr Color kMantle = Hex(0xD5DBE0);
constexpr Color kWingTip = Hex(0x30343A);
constexpr Color kBill = Hex(0xF0B830);

const MeshGenerator body("gull_body", [] {
  MeshBuilder b;
  b.Paint(kPlumage).Sphere(kZero, {0.55f, 0.16f, 0.17f}, 6).Sphere({-0.52f, 0.06f, 0}, {0.16f, 0.12f, 0.11f}, 6);
  b.Triangle({0.3f, 0.03f, 0}, {0.85f, 0.03f, 0.18f}, {0.85f, 0.03f, -0.18f});
  return b.Paint(kBill).Tube({-0.64f, 0.05f, 0}, {-0.84f, 0.01f, 0}, 0.045f, 0.005f, 4).Build();
});

/// From the shoulder along +z, bent at the wrist.
const MeshGenerator wing("gull_wing", [] {
  constexpr Vec3 kWrist{-0.3f, 0.17f, 0.65f}, kBehindWrist{0.14f, 0.15f, 0.65f};
  constexpr Vec3 kHand{-0.02f, 0.1f, 1.2f}, kBehindHand{0.24f, 0.1f, 1.15f};
  MeshBuilder b;
  b.Paint(kPlumage).Quad({-0.2f, 0, 0}, kWrist, kBehindWrist, {0.22f, 0, 0});
  b.Paint(kMantle).Quad(kWrist, kHand, kBehindHand, kBehindWrist);
  return b.Paint(kWingTip).Triangle(kHand, {0.36f, 0.03f, 1.6f}, kBehindHand).Build();
});

}  // namespace
