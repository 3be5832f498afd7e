#pragma once

#include "engine/Engine.h"
#include "world/map/Location.h"

/// The waterfront of a town: a quay, terraces that climb the hill behind it, and on each a row of blocks of houses.
/// All of it follows from the area and the town's size, so a town is the same on every visit.
class TownGenerator : public Component {
public:
  Ref<Object> block;  ///< The pattern of a house.
  int seed = 0;
  Vec2 scaleRange{1.3f, 1.6f};
  Ref<Object> root;  ///< The pattern of the two containers; it merges what is put into it.
  Ref<Object> flag;
  std::vector<Ref<Object>> bank;  ///< Quay pieces. Only the first three suit the middle, where the ships lie.
  std::vector<Ref<Object>> wall;  ///< Terrace pieces.
  std::vector<Ref<Object>> church;
  std::vector<Ref<Object>> side;  ///< The quay's left and right end.
  float bankSize = 30;
  float streetWidth = 27;
  int floorMin = 0, floorMax = 3;
  int buildingRow = 0;
  std::array<int, 3> posZ{-32, -59, -88};   ///< Of the quay and the terraces.
  std::array<int, 3> posZh{-15, -50, -80};  ///< Where the rows of houses begin.
  eLocSize size = eLocSize::med;
  int lastR = -1;

  Ref<Object> rootW;  ///< Quay and terraces.
  Ref<Object> rootB;  ///< Houses and church.

  void Init();
  /// Builds the town of the next seed instead.
  void InitRandom();

private:
  struct Extent {
    int count = 0;  ///< Pieces along the quay.
    int rows = 0;   ///< The quay and its terraces.
  };

  void Start() override;
  Task StartYielded();

  /// Below `i`, and never the same twice running.
  int R(int i);
  float S() const;
  static float GetY(Vec3 pos);

  void ClearSite();
  Extent ApplySize();
  void LayPiece(const Object& pattern, Vec3 pos);
  void LayQuay(int count);
  /// Returns the height of each row.
  std::array<float, 3> LayTerraces(Extent extent);
  void BuildFrontRow(float width, int blocks);
  void BuildBackRow(int row, float height, int blocks, float length, float indent, float street);

  // These two return the point at which they end.
  Vec3 CreateChurch(Vec3 pos, float length);
  Vec3 CreateBlock(Vec3 pos, float length, bool full);
  void CreateHouse(Vec3 pos, Quat rot, float scale, int faces);
};
