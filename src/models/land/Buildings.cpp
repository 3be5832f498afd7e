// Buildings that stand alone: churches, and the cottages around a town. They face +z.
#include "models/land/Masonry.h"

using namespace Masonry;

namespace {

constexpr float kQuarters[] = {0, 90, 180, 270};

void Crucifix(MeshBuilder& b, Vec3 foot) {
  b.Paint(kGilt).Box(foot + kUp * 1.3f, {0.28f, 2.6f, 0.28f}).Box(foot + kUp * 1.8f, {1.4f, 0.28f, 0.28f});
}

// The profile is in units of the radius, which the scale of the transform supplies. The cross goes
// on after the reset, or it would be scaled too. At a radius of 2.6 its foot is 3.9 up, sunk in a
// finial that ends at 4.16.
void Dome(MeshBuilder& b, Vec3 foot, float radius, Color paint) {
  b.Place(foot, kZero, Vec3(radius)).Paint(paint);
  b.Lathe({{1, 0}, {0.95f, 0.4f}, {0.72f, 0.8f}, {0.35f, 1.08f}, {0.14f, 1.16f}, {0.14f, 1.45f}, {0, 1.6f}}, 10);
  Crucifix(b.Place(kZero), foot + kUp * (1.5f * radius));
}

// `foot` is in the model's own space, so the transform must be reset before the call. Both ways
// out leave it reset, and Church relies on that for its second tower.
void BellTower(MeshBuilder& b, Vec3 foot, float height, Color wash, bool domed) {
  constexpr float kSide = 5.6f, kBelfry = 6;
  Walls(b, foot, {kSide, height, kSide}, wash);
  Walls(b, foot + kUp * height, {kSide - 0.8f, kBelfry, kSide - 0.8f}, wash);
  for (const float level : {height / 2, height, height + kBelfry})
    Block(b, foot + kUp * (level - 0.3f), {kSide + 0.6f, 0.6f, kSide + 0.6f}, kDressedStone);
  for (const float yaw : kQuarters) {
    // The belfry wall is 2.4 from the axis, so the dark opening at 2.5 and the gilt at 2.6 each
    // stand 0.1 before what is behind them.
    Arch(b.Place(foot, {0, yaw, 0}), {0, height + 1, kSide / 2 - 0.3f}, {2.2f, 4}, kShadow);
    Arch(b, {0, height + 2.2f, kSide / 2 - 0.2f}, {1.1f, 1.4f}, kGilt);
    for (const float level : {0.25f, 0.7f}) Arch(b, {0, height * level, kSide / 2 + 0.1f}, {0.9f, 2.2f}, kGlass);
  }
  const Vec3 top = foot + kUp * (height + kBelfry + 0.3f);
  if (domed) return Dome(b, top, 2.6f, Finish(0x4F9A98));
  // The loop leaves the builder turned about `foot`, hence the reset; Dome does its own.
  HipRoof(b.Place(kZero), top, {kSide - 0.8f, 6, kSide - 0.8f}, kTerracotta);
  Crucifix(b, top + kUp * 5.6f);
}

// Design 0 has two towers with hipped roofs and no dome over the nave. Design 1 is colour-washed
// and domed throughout, and design 2 has a single tower, 25 high. Higher numbers look like 0 with
// the great dome added.
void Church(MeshBuilder& b, int design) {
  constexpr float kNave = 11, kEavesHeight = 13, kFacade = 18, kLength = 27;
  const Color wash = design == 1 ? Wash(2) : kWhitewash;
  const Vec3 middle(0, 0, kFacade - kLength / 2);
  Walls(b, middle, {kNave, kEavesHeight, kLength}, wash);
  GableRoof(b, middle + kUp * kEavesHeight, {kNave, 4.2f, kLength}, kTerracotta, wash);
  for (const float yaw : {90.0f, 270.0f}) {
    b.Place(middle, {0, yaw, 0});
    for (const float x : {-9.0f, -3.0f, 3.0f, 9.0f}) Arch(b, {x, 7, kNave / 2 + 0.1f}, {1.6f, 4}, kGlass);
  }

  b.Place(kForward * kFacade);
  for (const float x : {-3.6f, 3.6f}) Block(b, {x, 0, 0}, {0.9f, kEavesHeight, 0.7f}, kDressedStone);
  for (const float y : {7.6f, kEavesHeight - 0.4f}) Block(b, {0, y, 0}, {kNave, 0.6f, 0.9f}, kDressedStone);
  Arch(b, {0, 0, 0.15f}, {5, 6.8f}, kLimestone);
  Arch(b, {0, 0, 0.3f}, {3.4f, 5.8f}, Shade(kDeal, 0.5f));
  Arch(b, {0, 8.8f, 0.15f}, {2.4f, 3.2f}, kGlass);
  // The steps are nested blocks centred on the facade: 10 wide and 0.3 high, reaching out 2.5,
  // then 8 wide and 0.6 high, reaching out 1.5.
  for (const float step : {1.0f, 2.0f}) Block(b, {0, 0, 0}, {12 - 2 * step, 0.3f * step, 7 - 2 * step}, kLimestone);
  Crucifix(b, kUp * (kEavesHeight + 4.2f));

  BellTower(b.Place(kZero), {-8, 0, kFacade - 2.2f}, design == 2 ? 25 : 20, wash, design == 1);
  if (design != 2) BellTower(b, {8, 0, kFacade - 2.2f}, 20, wash, design == 1);
  if (design == 0) return;
  b.Paint(wash).Tube({0, kEavesHeight, 0}, {0, 20, 0}, 4.8f, 4.8f, 10, false);
  Dome(b, kUp * 20.0f, 5.2f, RoofTiles(2));
}

void Dwelling(MeshBuilder& b, Vec3 foot, Vec3 size, int design, Color roof) {
  constexpr float kFooting = 6;
  Walls(b, foot - kUp * kFooting, WithY(size, kFooting), kLimestone);
  Walls(b, foot, size, Wash(design));
  HipRoof(b, foot + kUp * size.y, WithY(size, 3), roof);
  const Vec3 front = foot + kForward * (size.z / 2);
  Door(b, front, Joinery(design), false);
  // A row needs 2 of wall above its sill. Walls of 7.6 get sills at 1.1 and 4.4, walls of 4.3 only
  // the first.
  for (float sill = 1.1f; sill < size.y - 2; sill += 3.3f) {
    for (const float side : {-1.0f, 1.0f}) {
      Window(b, front + Vec3(0.3f * side * size.x, sill, 0), Joinery(design));
      Window(b.Place(foot, {0, 90 * side, 0}), {0, sill, size.x / 2}, Joinery(design));
      // The next front window is given in model space, so the turn for the side wall must not
      // linger.
      b.Place(kZero);
    }
  }
}

void Cottage(MeshBuilder& b, int design) {
  const bool tall = design % 3 == 0;
  Dwelling(b, kUp * 1.2f, {11 + float(design % 4), tall ? 7.6f : 4.3f, 8}, design, RoofTiles(design));
  // The wing reaches z = 7.5, well before the main front at z = 4, and stands 1 lower.
  if (design % 2 == 1) Dwelling(b, {-5, 0.2f, 4}, {7.5f, 3.9f, 7}, design + 3, RoofTiles(design + 1));
  Shrub(b, {8.5f, -0.5f, 3}, 2.6f, Finish(design % 4 == 2 ? 0xC9447E : 0x4F8534));
  Shrub(b, {-7, 1, -6}, 4.2f, Finish(0x3F7430));
}

void Hut(MeshBuilder& b, int design) {
  Walls(b, -kUp * 2.0f, {8, 5.4f, 6}, design % 2 ? kDeal : kWhitewash, 0.6f);
  HipRoof(b, kUp * 3.4f, {9, 3.4f, 7}, kThatch);
  Door(b, kForward * 3.0f, kTimber, false);
}

const Designs churches("church", Church);
const Designs cottages("cottage", Cottage);
const Designs huts("hut", Hut);
const Designs palms("palm", [](MeshBuilder& b, int design) {
  Palm(b, -kUp, 11 + float(design % 4) * 1.5f, 100 * float(design));
});

}  // namespace
