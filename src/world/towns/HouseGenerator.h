#pragma once

#include "engine/Engine.h"

/// A town house, put together at random from a kit of walls, doors, windows, balconies and roofs. It must stand
/// unrotated while it builds, and builds only once.
class HouseGenerator : public Component {
public:
  using Meshes = std::vector<std::shared_ptr<Mesh>>;
  /// The bits of `side`.
  static constexpr int kFront = 1, kRightSide = 2, kBack = 4, kLeftSide = 8;
  /// In metres, at scale 1.
  static constexpr float kHalfWidth = 3.5f, kHalfDepth = 5;

  Ref<Object> block, blockBase, blockWall;  ///< Copied for every fitting, the ground floor and every storey.
  int seed = 0;
  Ref<Object> root;   ///< The ground floor, which carries all other pieces.
  int side = kFront;  ///< The faces that get openings.
  float scale = 1;
  float scaleH = 1;
  int floorMin = 0, floorMax = 3;  ///< Storeys above the ground floor.
  bool doors = true;
  bool balcony = true;

  void Init();
  void SetSeed(int s);
  void NextSeed() { SetSeed(seed + 1); }

  static void LoadMeshes();
  /// One family of the kit, such as "roof".
  static Meshes LoadM(std::string_view name);

private:
  /// A random one; none of an empty family.
  static std::shared_ptr<Mesh> M(const Meshes& m);
  static void SetMesh(Object& piece, std::shared_ptr<Mesh> mesh);

  void Place(const Object& pattern, std::shared_ptr<Mesh> mesh, Vec3 pos, Quat rot, float pieceScale);
  void Add(std::shared_ptr<Mesh> m, Vec3 pos, Quat rot, float pieceScale);
  void AddBase(const Meshes& m, Vec3 pos, Quat rot, float pieceScale);
  void AddWall(std::shared_ptr<Mesh> m, Vec3 pos, Quat rot, float pieceScale);

  // `w` is the face's offset from the middle of the house at scale 1.
  void MakeGroundShort(Quat rot, float w);
  void MakeGroundLong(Quat rot, float w);
  void MakeFloorShort(Vec3 pos, Quat rot, float w);
  void MakeFloorLong(Vec3 pos, Quat rot, float w);
  void MakeGroundFloor();
  void MakeStorey(std::shared_ptr<Mesh> walls, Vec3 pos);
  void MakeRoof(Vec3 pos, int storeys);

  static inline Meshes bases, floor, roof, balcony_short, balcony_long, door, window, wall_long, wall_short;
};
