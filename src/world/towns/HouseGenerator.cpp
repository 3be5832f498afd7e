/*
 * Builds a house out of stock meshes: a ground floor, some storeys and a roof, cloned from three
 * pattern objects. Init throws away the previous house and stacks the new one upwards from this
 * object's position, with the choices left to the random generator. The draws come in a fixed
 * sequence, so a seed settles the whole house, and an added or moved draw changes what a seed
 * yields.
 */
#include "world/towns/HouseGenerator.h"

#include "engine/render/Renderer.h"

COMPONENT(HouseGenerator, FIELDS(block, blockBase, blockWall, seed, side, scale, floorMin, floorMax, doors, balcony),
          MESSAGES(Init, SetSeed, NextSeed));

namespace {

constexpr size_t kLargestFamily = 32;
constexpr int kCottageRoofs = 3;  // The first of the family suit a house without storeys.

// In metres, at scale 1.
constexpr float kGroundFloorHeight = 3.5f, kStoreyHeight = 3;
constexpr float kGroundSill = 0.9f, kUpperSill = 0.8f;

const Quat kFacingRight = Euler(0, 90, 0), kFacingBack = Euler(0, 180, 0), kFacingLeft = Euler(0, 270, 0);

}  // namespace

void HouseGenerator::LoadMeshes() {
  if (!bases.empty()) return;
  bases = LoadM("base");
  floor = LoadM("floor");
  roof = LoadM("roof");
  balcony_short = LoadM("balcony_short");
  balcony_long = LoadM("balcony_long");
  door = LoadM("door");
  window = LoadM("window");
  wall_long = LoadM("wall_long");
  wall_short = LoadM("wall_short");
}

HouseGenerator::Meshes HouseGenerator::LoadM(std::string_view name) {
  Meshes family;
  // Members are numbered from 0 and the first missing number ends the search, so a gap hides what
  // follows it.
  while (family.size() < kLargestFamily) {
    std::shared_ptr<Mesh> mesh = Mesh::Load(fmt::format("House/p_house_{}_{}", name, family.size()));
    if (!mesh) break;
    family.push_back(std::move(mesh));
  }
  return family;
}

void HouseGenerator::SetSeed(int s) {
  seed = s;
  Random::Seed(seed);
  Init();
}

void HouseGenerator::Init() {
  if (!block) return;
  LoadMeshes();
  if (root) {
    root->SetActive(false);
    root->Destroy();
  }
  root = nullptr;
  // Height grows half as fast as width and never falls below 1: a scale of 2 gives 1.5, and 0.8
  // gives 1.
  scaleH = std::max(1.0f, (scale - 1) * 0.5f + 1);

  MakeGroundFloor();
  const int storeys = Random::Range(floorMin, floorMax + 1);
  std::shared_ptr<Mesh> walls = M(floor);
  Vec3 level = object->Position() + kUp * (kGroundFloorHeight * scaleH);
  for (int storey = 0; storey < storeys; ++storey) {
    // The lowest two storeys share the walls drawn above; from the third on, each draws its own.
    if (storey >= 2) walls = M(floor);
    MakeStorey(walls, level);
    // At scale 2 the first storey starts 5.25 m up and each adds 4.5 m, so the roof over two sits
    // at 14.25 m.
    level.y += kStoreyHeight * scaleH;
  }
  MakeRoof(level, storeys);

  for (Object* pattern : {block.get(), blockBase.get(), blockWall.get()}) pattern->Destroy();
}

// Pieces.

std::shared_ptr<Mesh> HouseGenerator::M(const Meshes& m) { return m.empty() ? nullptr : Random::Pick(m); }

void HouseGenerator::SetMesh(Object& piece, std::shared_ptr<Mesh> mesh) {
  piece.Require<Renderer>().mesh = std::move(mesh);
}

void HouseGenerator::Place(const Object& pattern, std::shared_ptr<Mesh> mesh, Vec3 pos, Quat rot, float pieceScale) {
  Object* piece = pattern.Clone(pos, rot);
  // A pieceScale of 1 keeps doors and windows at their natural width on a larger house; their
  // height still follows scaleH.
  piece->SetLocalScale({pieceScale, scaleH, pieceScale});
  piece->SetParent(root ? root.get() : object);
  // The first piece placed, the base, becomes the parent of the rest, so destroying it clears the
  // whole house.
  if (!root) root = piece;
  SetMesh(*piece, std::move(mesh));
  piece->SetActive(true);
}

void HouseGenerator::Add(std::shared_ptr<Mesh> m, Vec3 pos, Quat rot, float pieceScale) {
  Place(*block, std::move(m), pos, rot, pieceScale);
}

void HouseGenerator::AddBase(const Meshes& m, Vec3 pos, Quat rot, float pieceScale) {
  Place(*blockBase, M(m), pos, rot, pieceScale);
}

void HouseGenerator::AddWall(std::shared_ptr<Mesh> m, Vec3 pos, Quat rot, float pieceScale) {
  Place(*blockWall, std::move(m), pos, rot, pieceScale);
}

// From the ground up.

void HouseGenerator::MakeGroundFloor() {
  AddBase(bases, object->Position(), kNoRotation, scale);
  // `side` is a set of flags, and a wall whose flag is missing gets neither doors nor windows.
  if (side & kFront) MakeGroundShort(kNoRotation, kHalfDepth);
  if (side & kBack) MakeGroundShort(kFacingBack, -kHalfDepth);
  if (side & kRightSide) MakeGroundLong(kFacingRight, kHalfWidth);
  if (side & kLeftSide) MakeGroundLong(kFacingLeft, -kHalfWidth);
}

void HouseGenerator::MakeGroundShort(Quat rot, float w) {
  // The sign of w picks the wall, while rot only turns the pieces.
  const Vec3 face = object->Position() + kForward * (w * scale);
  // A coin decides which half gets the door; the window takes the other, even when there is no
  // door.
  const Vec3 toDoor = kRight * (Random::Range(0, 2) == 0 ? 1.5f : -1.5f) * scale;
  if (doors) Add(M(door), face + toDoor, rot, 1);
  Add(M(window), face - toDoor + kUp * kGroundSill, rot, 1);
}

void HouseGenerator::MakeGroundLong(Quat rot, float w) {
  const Vec3 face = object->Position() + kRight * (w * scale);
  if (doors) Add(M(door), face, rot, 1);
  for (const float z : {-3.0f, 3.0f}) Add(M(window), face + Vec3(0, kGroundSill, z), rot, 1);
}

void HouseGenerator::MakeStorey(std::shared_ptr<Mesh> walls, Vec3 pos) {
  AddWall(std::move(walls), pos, kNoRotation, scale);
  if (side & kFront) MakeFloorShort(pos, kNoRotation, kHalfDepth);
  if (side & kRightSide) MakeFloorLong(pos, kFacingRight, kHalfWidth);
  if (side & kBack) MakeFloorShort(pos, kFacingBack, -kHalfDepth);
  if (side & kLeftSide) MakeFloorLong(pos, kFacingLeft, -kHalfWidth);
}

void HouseGenerator::MakeFloorShort(Vec3 pos, Quat rot, float w) {
  const Vec3 face = pos + kForward * (w * scale);
  const int roll = Random::Range(0, 100);
  if (roll == 20) return Add(M(wall_short), face, rot, scale);
  if (roll <= 64 && balcony) return Add(M(balcony_short), face, rot, scale);

  const std::shared_ptr<Mesh> casement = M(window);
  const bool three = Random::Range(0, 2) == 1;
  for (const float x : three ? std::vector{0.0f, 2.0f, -2.0f} : std::vector{1.5f, -1.5f})
    Add(casement, face + Vec3(x * scale, kUpperSill, 0), rot, 1);
}

void HouseGenerator::MakeFloorLong(Vec3 pos, Quat rot, float w) {
  const Vec3 face = pos + kRight * (w * scale);
  const int roll = Random::Range(0, 100);
  // Of 100 rolls, 20 give a plain wall, 40 a balcony and 40 windows; without balconies the windows
  // get 80.
  if (roll <= 19) return Add(M(wall_long), face, rot, scale);
  if (roll <= 59 && balcony) return Add(M(balcony_long), face, rot, scale);

  const std::shared_ptr<Mesh> casement = M(window);
  for (const float z : {3.75f, 1.25f, -1.25f, -3.75f}) Add(casement, face + Vec3(0, kUpperSill, z * scale), rot, 1);
}

void HouseGenerator::MakeRoof(Vec3 pos, int storeys) {
  const auto kind = size_t(Random::Range(0, storeys == 0 ? kCottageRoofs : int(roof.size())));
  const bool turned = Random::Range(0, 2) == 0;
  // For a house without storeys, a family of fewer than three roofs can yield a number past its
  // end, and the house then stays open.
  if (kind < roof.size()) Add(roof[kind], pos, turned ? kFacingBack : kNoRotation, scale);
}
