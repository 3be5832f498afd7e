#include "ui/layout/SlicedPanels.h"

#include <span>

#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

COMPONENT(MUI_setup_SliceCorners, FIELDS(marginU, marginV, borderScale, maxBorderScale, emptyCenter, size),
          MESSAGES(Calculate));
COMPONENT(MUI_setup_SliceSides, FIELDS(margin), MESSAGES(Calculate));

namespace {

/// A line of a grid: where it lies, and where in the texture.
struct Cut {
  float position;
  float texture;
};

/// The four lines of an axis, from its low end.
std::array<Cut, 4> Cuts(float length, float border, float margin) {
  const float half = length / 2;
  return {{{-half, 0}, {border - half, margin}, {half - border, 1 - margin}, {half, 1}}};
}

/// Vertices run row by row from the top. `hole` is the upper left vertex of a cell to leave out.
std::shared_ptr<Mesh> Grid(std::span<const Cut> columns, std::span<const Cut> rows, int hole = -1) {
  auto mesh = std::make_shared<Mesh>();
  for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
    for (const Cut& column : columns) {
      mesh->vertices.emplace_back(column.position, row->position, 0);
      mesh->uv.emplace_back(column.texture, row->texture);
    }
  }
  const int across = int(columns.size());
  std::vector<int>& triangles = mesh->Triangles();
  for (int t = 0; t + across < std::ssize(mesh->vertices); ++t) {
    if (t % across == across - 1 || t == hole) continue;
    triangles.insert(triangles.end(), {t, t + 1, t + across, t + 1, t + across + 1, t + across});
  }
  mesh->normals.assign(mesh->vertices.size(), -kForward);
  mesh->Apply();
  return mesh;
}

/// "rect width height [x y]": a quad of any size, so that its object, and what hangs on it, need no scale.
const MeshGenerator rect("rect", [](std::string_view arguments) -> std::shared_ptr<Mesh> {
  std::vector<float> numbers;
  for (const std::string& word : Str::Words(arguments)) {
    const std::optional<float> number = Str::ParseFloat(word);
    if (!number) return nullptr;
    numbers.push_back(*number);
  }
  if (numbers.size() != 2 && numbers.size() != 4) return nullptr;
  numbers.resize(4);
  const auto sides = [](float length, float middle) {
    return std::array<Cut, 2>{{{middle - length / 2, 0}, {middle + length / 2, 1}}};
  };
  return Grid(sides(numbers[0], numbers[2]), sides(numbers[1], numbers[3]));
});

}  // namespace

void MUI_setup_SliceCorners::Calculate() {
  constexpr int kCentreCell = 5;
  borderScale = std::min(borderScale, maxBorderScale);
  const Vec2 border = borderScale * Vec2(marginU, marginV) / Vec2(object->LocalScale());
  object->Require<Renderer>().mesh =
      Grid(Cuts(size.x, border.x, marginU), Cuts(size.y, border.y, marginV), emptyCenter ? kCentreCell : -1);
}

void MUI_setup_SliceSides::Calculate() {
  Renderer& renderer = object->Require<Renderer>();
  const Material& material = *renderer.SharedMaterial();
  const std::shared_ptr<Texture> texture = material.GetTexture();
  const Vec2 picture = material.GetTextureScale() * (texture ? Vec2(texture->Width(), texture->Height()) : Vec2(1));
  const Vec3 scale = object->WorldScale();
  const float end = margin * (picture.x / picture.y) * (scale.y / scale.x);
  renderer.mesh = Grid(Cuts(1, end, margin), std::array<Cut, 2>{{{-0.5f, 0}, {0.5f, 1}}});
}
