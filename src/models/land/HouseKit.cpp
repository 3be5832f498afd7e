// The pieces of which town houses are put together. Walls and roofs stand on their middle; what is fixed to a wall
// faces +z from the foot of it.
#include "models/land/Masonry.h"

using namespace Masonry;

namespace {

constexpr float kWidth = 7, kDepth = 10;
// Each piece is modelled from y = 0, so Base ends at 3.5 and Storey at 3, where the piece above
// has its own zero.
constexpr float kGroundFloor = 3.5f, kStorey = 3;
/// Deep enough for a house that stands half off its terrace.
constexpr float kFoundation = 9;
constexpr float kFittingSight = 650;

constexpr Color kBougainvillea = Finish(0xC9447E), kLeaves = Finish(0x4F8534);

void Base(MeshBuilder& b, int design) {
  constexpr float kDado = 0.75f;
  // The paint takes the whitewash's alpha before the blend, because alpha names the surface and a
  // mixture of two would name neither.
  const Color dado = design % 3 == 1 ? Lerp(WithAlpha(Joinery(design), kWhitewash.a), kWhitewash, 0.35f) : kLimestone;
  Walls(b, -kUp * kFoundation, {kWidth, kFoundation, kDepth}, kLimestone);
  Walls(b, kZero, {kWidth, kDado, kDepth}, dado, 0.7f, 0.9f);
  Walls(b, kUp * kDado, {kWidth, kGroundFloor - kDado, kDepth}, Wash(design), 0.88f);
}

void Storey(MeshBuilder& b, int design) {
  Walls(b, kZero, {kWidth, kStorey, kDepth}, Wash(design), 0.95f);
  // The band straddles the joint with the piece below, from -0.1 to 0.1, and stands 0.1 proud of
  // the wall all round.
  Walls(b, -kUp * 0.1f, {kWidth + 0.2f, 0.2f, kDepth + 0.2f}, kDressedStone, 0.7f);
}

void Roof(MeshBuilder& b, int design) {
  const Color tiles = RoofTiles(design);
  if (design % 3 == 1) {
    GableRoof(b, kZero, {kWidth, 2.5f, kDepth}, tiles, kWhitewash);
  } else {
    HipRoof(b, kZero, {kWidth, 2.2f + 0.1f * float(design), kDepth}, tiles);
  }
  // The lookout and the chimney start below the tiles at their place, so that no gap shows where
  // they pass through the slope. Designs 1 and 3 get neither.
  if (design == 5) {  // A merchant's lookout.
    Walls(b, {0, 1, 1}, {2.8f, 3.9f, 2.8f}, kWhitewash);
    for (const float yaw : {0.0f, 90.0f, 180.0f, 270.0f})
      Arch(b.Place(kForward, {0, yaw, 0}), {0, 3, 1.47f}, {1, 1.3f}, kGlass);
    HipRoof(b.Place(kZero), {0, 4.9f, 1}, {2.8f, 1.1f, 2.8f}, tiles);
  } else if (design % 2 == 0) {
    Walls(b, {1.7f, 0.5f, -2}, {0.7f, 2.5f, 0.9f}, kWhitewash);
    Block(b, {1.7f, 3, -2}, {0.9f, 0.2f, 1.1f}, Shade(tiles, 0.7f));
  }
}

void Balcony(MeshBuilder& b, float length, int design) {
  constexpr float kReach = 1;
  const Color wood = Joinery(design);
  // A length of 5 gives two bays and 8 gives three. Below 2.2 there would be none, and the posts
  // further down divide by this number.
  const int bays = int(length / 2.2f);
  for (int i = 0; i < bays; ++i) Window(b, {(float(i) + 0.5f) * length / float(bays) - length / 2, 0.25f, 0}, wood, 2);

  // The deck has to reach out as far as Balustrade does, which is a metre.
  b.Paint(kTimber).Box({0, 0.05f, kReach / 2}, {length, 0.18f, kReach});
  Balustrade(b, kUp * 0.1f, length - 0.1f, wood);
  if (design % 3 == 2)
    return Shrub(b, {length * 0.35f, 0.7f, kReach - 0.3f}, 0.6f, design % 2 ? kLeaves : kBougainvillea);

  // The awning falls 0.45 over a reach of 1.3, so at the posts, 1 out, it is 2.85 - 0.35 = 2.5
  // high: just the length of a post.
  Awning(b, {0, 2.85f, 0}, {length + 0.3f, 0.45f, kReach + 0.3f}, RoofTiles(design));
  for (int i = 0; i <= bays; ++i) {
    const Vec3 foot((float(i) / float(bays) - 0.5f) * (length - 0.1f), 0, kReach);
    b.Paint(wood).Tube(foot, foot + kUp * 2.5f, 0.07f, 0.07f, 3, false);
  }
}

void FlowerBox(MeshBuilder& b, Vec3 sill, float width) {
  // Window's panels stand 0.14 off the wall, so a box that begins at 0.15 clears them.
  Pile(b, Wares::flowers, sill + Vec3(0, -0.35f, 0.15f), {width, 0.65f, 0.4f});
}

void Casement(MeshBuilder& b, int design) {
  Window(b, kZero, Joinery(design));
  // The lip hangs at 1.85 - 0.4 = 1.45, level with the head of the window.
  if (design == 3) Awning(b, {0, 1.85f, 0}, {1.9f, 0.4f, 0.7f}, kTerracotta);
  if (design == 5) FlowerBox(b, kZero, 1.2f);
}

void Doorway(MeshBuilder& b, int design) {
  // Even designs are arched. The awnings belong to 1 and 3, which are square-headed, and their
  // lips hang at 2.4, level with the top of the door leaf.
  Door(b, kZero, Joinery(design), design % 2 == 0);
  if (design == 1) Awning(b, {0, 3, 0}, {3.2f, 0.6f, 1.9f}, Finish(0xEFE0B8, Surface::planks));
  if (design == 3) Awning(b, {0, 3, 0}, {3.2f, 0.6f, 1.9f}, Finish(0xB8452F, Surface::planks));
}

/// A wall that keeps the sun out: small vents, with flowers before them on some.
void BlindWall(MeshBuilder& b, float length, int design) {
  for (const float side : {-0.25f, 0.25f}) Arch(b, {side * length, 1.3f, 0.1f}, {0.6f, 0.9f}, kGlass);
  if (design == 1) FlowerBox(b, {0.25f * length, 1.3f, 0}, 0.8f);
}

/// With a `sight`, the pieces are left out beyond it.
bool AddFamily(std::string_view family, int count, void (*build)(MeshBuilder&, int), float sight = 0) {
  for (int design = 0; design < count; ++design) {
    // The lambda copies `build`, `design` and `sight`, so it does not depend on the loop or on
    // this call.
    const MeshGenerator piece(fmt::format("House/p_house_{}_{}", family, design), [=] {
      MeshBuilder b;
      build(b, design);
      const std::shared_ptr<Mesh> mesh = Complete(b);
      // This counts on Complete to have hung two coarser meshes on the first. An empty mesh after
      // the last of them makes the piece vanish.
      if (sight > 0) MeshBuilder::Link(mesh->coarse->coarse, sight, std::make_shared<Mesh>());
      return mesh;
    });
  }
  return true;
}

// The chain runs to its end because AddFamily returns true; a false would leave the later families
// unregistered. Designs are numbered from 0, so "roof" ends at 6.
const bool kRegistered =
    AddFamily("base", 10, Base) && AddFamily("floor", 10, Storey) && AddFamily("roof", 7, Roof) &&
    AddFamily("door", 5, Doorway, kFittingSight) && AddFamily("window", 6, Casement, kFittingSight) &&
    AddFamily(
        "balcony_short", 6, [](MeshBuilder& b, int design) { Balcony(b, 5, design); }, kFittingSight) &&
    AddFamily(
        "balcony_long", 6, [](MeshBuilder& b, int design) { Balcony(b, 8, design); }, kFittingSight) &&
    AddFamily(
        "wall_short", 2, [](MeshBuilder& b, int design) { BlindWall(b, kWidth, design); }, kFittingSight) &&
    AddFamily(
        "wall_long", 2, [](MeshBuilder& b, int design) { BlindWall(b, kDepth, design); }, kFittingSight);

}  // namespace
