// Shot, barrels and the flame at a gun's mouth. Shot is drawn larger than life, or nobody would see it fly.
#include "engine/Engine.h"
#include "engine/render/MeshBuilder.h"

namespace {

constexpr Color kIron = Hex(0x24262A);
constexpr Color kOak = Hex(0x8A5F36);
constexpr Color kDarkOak = Hex(0x5E3E22);

const MeshGenerator roundShot("shot/round",
                              [] { return MeshBuilder().Paint(kIron).Sphere(kZero, Vec3(0.27f), 6).Build(); });

const MeshGenerator chainShot("shot/chain", [] {
  const Vec3 end{0.65f, 0, 0};
  MeshBuilder mesh;
  mesh.Paint(kIron).Sphere(end, Vec3(0.22f), 6).Sphere(-end, Vec3(0.22f), 6).Tube(-end, end, 0.05f, 0.05f, 3, false);
  return mesh.Build();
});

const MeshGenerator grapeShot("shot/grape", [] {
  MeshBuilder mesh;
  mesh.Paint(kIron);
  RandomStream scatter(7);
  for (int i = 0; i < 7; ++i) {
    const Vec3 place = Euler(0, 0, float(i) * 137.5f) * kRight * scatter.Range(0.2f, 0.9f);
    mesh.Sphere(WithZ(place, scatter.Range(-0.6f, 0.6f)), Vec3(0.11f), 4);
  }
  return mesh.Build();
});

const MeshGenerator looseGun("loose_gun", [] {
  MeshBuilder mesh;
  mesh.Paint(kIron).Place({0, 0, -1}, {90, 0, 0});
  mesh.Lathe({{0, -0.2f}, {0.09f, -0.1f}, {0.05f, 0}, {0.22f, 0.08f}, {0.14f, 1.8f}, {0.18f, 1.95f}, {0, 1.95f}}, 7);
  return mesh.Build();
});

/// A hogshead, 1.7 long, upright about its middle. The argument is the colour painted round its belly.
const MeshGenerator cask("cask", [](std::string_view arguments) {
  constexpr int kStaves = 12;
  Color band = kOak;
  if (!arguments.empty()) ReadValue(band, arguments);
  const auto belly = [](float y, float proud = 0) { return Vec2(0.68f - 0.24f * y * y + proud, y); };

  MeshBuilder mesh;
  mesh.smooth = false;
  mesh.Paint(kOak).Lathe({belly(-0.85f), belly(-0.55f), belly(-0.22f)}, kStaves);
  mesh.Lathe({belly(0.22f), belly(0.55f), belly(0.85f)}, kStaves);
  mesh.Paint(band).Lathe({belly(-0.22f), belly(0), belly(0.22f)}, kStaves);
  mesh.Paint(kDarkOak).Tube({0, -0.8f, 0}, {0, 0.8f, 0}, 0.51f, 0.51f, kStaves);
  mesh.Paint(kIron);
  for (float y : {-0.74f, -0.28f, 0.28f, 0.74f})
    mesh.Lathe({belly(y - 0.06f, 0.02f), belly(y + 0.06f, 0.02f)}, kStaves);
  return mesh.Build();
});

/// Crossed sheets from the origin to 1 along z, so that the flame shows from every side.
const MeshGenerator muzzleFlame("muzzle_flame", [] {
  MeshBuilder mesh;
  for (float roll : {0.0f, 60.0f, 120.0f}) {
    mesh.Place(kZero, {0, 0, roll}).Quad({-0.5f, 0, 0}, {-0.5f, 0, 1}, {0.5f, 0, 1}, {0.5f, 0, 0});
  }
  return mesh.Build();
});

}  // namespace
