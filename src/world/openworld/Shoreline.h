#pragma once

#include "engine/Engine.h"

/// A grid of land and water over the whole globe, stored in two levels of chunks so that open sea and inland take no
/// room. The bake writes it; see tools/bake/Coasts.cpp for the layout.
class ShorelineData {
public:
  /// Nothing for bytes that do not begin with a sound header.
  static std::optional<ShorelineData> Parse(std::string bytes);

  int GetDataSizeX() const { return inputsizex; }
  int GetDataSizeY() const { return inputsizey; }
  /// 1 on land. Columns run east from Greenwich and rows south from the pole; both wrap round.
  float GetColor01(int x, int y) const;
  /// A square of so many degrees round a longitude and latitude; green is the land.
  std::shared_ptr<Texture> RenderToTexture(float x, float y, float size) const;

private:
  /// Beyond the end of the data lies water.
  int ReadInt(int64_t offset) const;

  std::string data;
  int inputsizex = 0, inputsizey = 0;
  int outchunksize1 = 0, outchunksize2 = 0;
};

/// A developer's view of that grid, for choosing waters to chart: the scene "Shoreline".
class Shoreline : public Component {
public:
  Ref<Renderer> testRenderer;
  float x = 20, y = 50, size = 20;  ///< Degrees.

private:
  void Start() override;
  void Update() override;

  std::optional<ShorelineData> grid;
  std::optional<Vec3> shown;
};
