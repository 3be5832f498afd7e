#include "world/meshes/MergeMesh.h"

#include <glm/gtc/matrix_inverse.hpp>

#include "engine/render/Renderer.h"
#include "world/palms/Climate.h"

COMPONENT(MergeMesh, FIELDS(mergeOnStart, viewpoint), MESSAGES(MergeMeshNow));

namespace {

struct Piece {
  const Mesh* mesh;
  Mat4 placement;
  std::vector<int> submeshOfSlot;  ///< -1 for a slot without a material.
  int plants = -1;                 ///< The slot of what grows only in some climates.
};

struct Collection {
  std::vector<Piece> pieces;
  std::vector<std::shared_ptr<Material>> materials;

  /// Materials of one name count as one.
  int GetMaterialIndex(const std::shared_ptr<Material>& material) {
    if (!material) return -1;
    for (size_t i = 0; i < materials.size(); ++i)
      if (materials[i]->name == material->name) return int(i);
    materials.push_back(material);
    return int(materials.size()) - 1;
  }

  /// Collects all that lies below `parent`.
  void AddTR(const Object& parent, const Mat4& parentPlacement) {
    for (Object* child : parent.Children()) {
      if (!child->IsActiveSelf() || child->name == "x") continue;
      const Mat4 placement =
          parentPlacement * Compose(child->LocalPosition(), child->LocalRotation(), child->LocalScale());
      if (Renderer* renderer = child->Get<Renderer>(); renderer && renderer->mesh) {
        Piece piece{renderer->mesh.get(), placement, {}};
        for (const auto& material : renderer->SharedMaterials()) {
          if (material && material->name == "land/flora") piece.plants = int(piece.submeshOfSlot.size());
          piece.submeshOfSlot.push_back(GetMaterialIndex(material));
        }
        pieces.push_back(std::move(piece));
        renderer->Enable(false);
      }
      AddTR(*child, placement);
    }
  }
};

/// Appends a vertex array that some pieces may lack; it stays empty for as long as all of them do.
template <class T>
void AppendOptional(std::vector<T>& merged, const std::vector<T>& values, size_t first, size_t count, T absent) {
  if (values.empty() && merged.empty()) return;
  merged.resize(first, absent);
  merged.insert(merged.end(), values.begin(), values.end());
  merged.resize(first + count, absent);
}

void BuildMesh(Mesh& merged, const Piece& piece, const Mesh& mesh) {
  const size_t first = merged.vertices.size(), count = mesh.vertices.size();
  const glm::mat3 linear(piece.placement), normalMatrix = glm::inverseTranspose(linear);
  for (size_t i = 0; i < count; ++i) {
    merged.vertices.push_back(TransformPoint(piece.placement, mesh.vertices[i]));
    merged.normals.push_back(i < mesh.normals.size() ? Normalize(normalMatrix * mesh.normals[i]) : kUp);
  }
  AppendOptional(merged.uv, mesh.uv, first, count, Vec2(0));
  AppendOptional(merged.uv2, mesh.uv2, first, count, Vec2(0));
  AppendOptional(merged.colors, mesh.colors, first, count, kWhite);
  AppendOptional(merged.tangents, mesh.tangents, first, count, Vec4(1, 0, 0, 0));

  const std::optional<float> foreign = mesh.uv2.empty() ? std::nullopt : Climate::ForeignPlants();
  const size_t mirrored = glm::determinant(linear) < 0;
  for (size_t slot = 0; slot < std::min(mesh.submeshes.size(), piece.submeshOfSlot.size()); ++slot) {
    if (piece.submeshOfSlot[slot] < 0) continue;
    const std::vector<int>& source = mesh.submeshes[slot];
    std::vector<int>& target = merged.Triangles(piece.submeshOfSlot[slot]);
    for (size_t i = 0; i + 2 < source.size(); i += 3) {
      if (int(slot) == piece.plants && foreign && mesh.uv2[source[i]].x == *foreign) continue;
      for (const size_t corner : {i, i + 1 + mirrored, i + 2 - mirrored}) target.push_back(int(first) + source[corner]);
    }
  }
}

/// The pieces as they look from a distance, with a coarser mesh for wherever one of them next changes.
std::shared_ptr<Mesh> Merge(const std::vector<Piece>& pieces, float distance) {
  auto merged = std::make_shared<Mesh>();
  std::optional<float> nextChange;
  for (const Piece& piece : pieces) {
    const Mesh* mesh = piece.mesh;
    while (mesh->coarse && mesh->coarseDistance <= distance) mesh = mesh->coarse.get();
    if (mesh->coarse) nextChange = std::min(mesh->coarseDistance, nextChange.value_or(mesh->coarseDistance));
    BuildMesh(*merged, piece, *mesh);
  }
  merged->Apply();
  if (nextChange) {
    merged->coarse = Merge(pieces, *nextChange);
    merged->coarseDistance = *nextChange;
  }
  return merged;
}

/// The same for a group that is seen from one side: `remoteness` times as far away as the eye is.
std::shared_ptr<Mesh> MergeSeenFrom(Vec3 eye, const std::vector<Piece>& pieces, float remoteness) {
  constexpr float kMostRemote = 8;
  auto merged = std::make_shared<Mesh>();
  bool isCoarsest = true;
  for (const Piece& piece : pieces) {
    const Mesh& mesh = piece.mesh->AtDistance(remoteness * Distance(eye, Vec3(piece.placement[3])));
    isCoarsest &= !mesh.coarse;
    BuildMesh(*merged, piece, mesh);
  }
  merged->Apply();
  if (!isCoarsest && remoteness < kMostRemote) {
    merged->coarse = MergeSeenFrom(eye, pieces, 2 * remoteness);
    merged->coarseDistance = 1.6f * remoteness * Distance(eye, merged->bounds.Center());
  }
  return merged;
}

}  // namespace

void MergeMesh::Start() {
  if (mergeOnStart) MergeMeshNow();
}

void MergeMesh::MergeMeshNow() {
  Collection collection;
  collection.AddTR(*object, Mat4(1));
  Renderer* renderer = object->Get<Renderer>();
  if (!renderer) renderer = object->Add<Renderer>();
  renderer->mesh = viewpoint ? MergeSeenFrom(object->ToLocal(viewpoint->Position()), collection.pieces, 1)
                             : Merge(collection.pieces, 0);
  renderer->SetMaterials(collection.materials);
}
