/*
 * Turns a square of the height map into the land that is seen and collided with. GenerateGround
 * samples a height for each grid point, smooths the heights if asked, joins the points into
 * triangles where there is land, and hands the mesh to the renderer and the collider. The fields
 * for the square must be set before it is called, and palms are requested separately afterwards.
 */
#include "world/openworld/ShoreGenerator.h"

#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

COMPONENT(ShoreGenerator,
          FIELDS(hmap, hmapNoise, segments, scale, scaleR, scaleB, displacement, smooth, createTangent, palmGenerator));

namespace {

constexpr float kShoreGreen = 0.5f;
constexpr float kRisePerGreen = 2.5f;
/// A triangle that rises no higher than this is sea bed.
constexpr float kLeastHeight = 0.1f;

}  // namespace

int ShoreGenerator::GenerateGround() {
  auto mesh = std::make_shared<Mesh>();
  PlaceVertices(*mesh);
  if (smooth > 0) Smooth(*mesh);
  // Comes after smoothing, because the heights decide which triangles exist and how each cell is
  // cut.
  JoinVertices(*mesh);
  mesh->RecalculateNormals();
  mesh->Apply();
  if (createTangent) object->Send("CreateTangent", *mesh);

  Renderer& renderer = object->Require<Renderer>();
  renderer.mesh = mesh;
  renderer.OwnMaterial()->SetVector("_PatternOrigin", Vec4(rOffset * size, 0, 0));
  // With no triangles the collider is given null, which also takes the previous shore away from
  // it.
  object->Require<MeshCollider>().SetMesh(mesh->Triangles().empty() ? nullptr : mesh);
  return int(mesh->Triangles().size());
}

void ShoreGenerator::GeneratePalms() const { palmGenerator->Send("Generate"); }

float ShoreGenerator::HeightAt(Vec2 share) const {
  if (!hmap) return 0;
  const Vec2 onMap = center + (share - 0.5f) * scaleXZ;
  const Color noise = hmapNoise->Sample(rOffset.x + share.x, rOffset.y + share.y);
  const float inland = std::max(0.0f, (hmap->Sample(onMap.x, onMap.y).g - kShoreGreen) * kRisePerGreen);
  return noise.b * scaleB + scale * (inland + scaleR * Square(inland) * noise.r);
}

void ShoreGenerator::PlaceVertices(Mesh& mesh) const {
  for (int z = 0; z <= segments; ++z) {
    for (int x = 0; x <= segments; ++x) {
      Vec2 cell(x, z);
      const float height = HeightAt(cell / float(segments));
      // Vertices on the rim stay put, so the mesh remains an exact square. The height was read at
      // the undisturbed grid point, and only the position strays.
      if (x > 0 && x < segments && z > 0 && z < segments) {
        cell.x += Random::Range(-displacement, displacement);
        cell.y += Random::Range(-displacement, displacement);
      }
      const Vec2 share = cell / float(segments);
      mesh.vertices.emplace_back((share.x - 0.5f) * size, height, (share.y - 0.5f) * size);
      mesh.uv.push_back(share);
    }
  }
}

void ShoreGenerator::Smooth(Mesh& mesh) const {
  const auto height = [&](int x, int z) -> float& { return mesh.vertices[size_t(x + z * (segments + 1))].y; };
  for (int x = 1; x < segments - 1; ++x) {
    for (int z = 1; z < segments - 1; ++z) {
      const float around = (height(x + 1, z) + height(x - 1, z) + height(x, z + 1) + height(x, z - 1)) / 4;
      // Written in place, so later vertices average neighbours that are already smoothed. A height
      // of 1 among neighbours averaging 3 becomes 2 at a `smooth` of 0.5.
      height(x, z) = Lerp(height(x, z), around, smooth);
    }
  }
}

void ShoreGenerator::JoinVertices(Mesh& mesh) const {
  std::vector<int>& triangles = mesh.Triangles();
  const auto height = [&](int corner) { return mesh.vertices[size_t(corner)].y; };
  const auto addIfLand = [&](int a, int b, int c) {
    // One corner above the limit is enough, so the coast slopes down to the sea bed and does not
    // end in a step.
    if (std::max({height(a), height(b), height(c)}) > kLeastHeight) triangles.insert(triangles.end(), {a, b, c});
  };
  for (int z = 0; z < segments; ++z) {
    for (int x = 0; x < segments; ++x) {
      // A row holds segments + 1 vertices. With 10 segments, the cell at x 3, z 2 has the corners
      // 25 and 26, and 36 and 37 north of them.
      const int southWest = x + z * (segments + 1), southEast = southWest + 1;
      const int northWest = southWest + segments + 1, northEast = northWest + 1;
      // The more level diagonal follows the contour, so that a shore is not cut into teeth.
      if (std::abs(height(southWest) - height(northEast)) > std::abs(height(southEast) - height(northWest))) {
        // The triangles of both cuts run the same way round, which keeps their normals on one
        // side.
        addIfLand(southWest, northWest, southEast);
        addIfLand(northWest, northEast, southEast);
      } else {
        addIfLand(southWest, northWest, northEast);
        addIfLand(southWest, northEast, southEast);
      }
    }
  }
}
