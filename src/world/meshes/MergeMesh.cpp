#include "world/meshes/MergeMesh.h"

#include "engine/render/Orientation.h"
#include "engine/render/Renderer.h"
#include "world/palms/Climate.h"

COMPONENT(MergeMesh, FIELDS(mergeOnStart, viewpoint), MESSAGES(MergeMeshNow));

namespace {

/// Joins a vertex array that some meshes may lack; it stays empty if all of them do.
template <class T>
std::vector<T> JoinArrays(const std::vector<const Mesh*>& meshes, std::vector<T> Mesh::*array, T absent, size_t size) {
  std::vector<T> joined;
  if (std::ranges::all_of(meshes, [&](const Mesh* mesh) { return (mesh->*array).empty(); })) return joined;
  joined.reserve(size);
  for (const Mesh* mesh : meshes) {
    const size_t end = joined.size() + mesh->vertices.size();
    joined.insert(joined.end(), (mesh->*array).begin(), (mesh->*array).end());
    joined.resize(end, absent);
  }
  return joined;
}

/// Drops the plants that carry this mark.
std::vector<int> Prune(const Mesh& mesh, const std::vector<int>& triangles, float mark) {
  std::vector<int> kept;
  for (size_t i = 0; i + 2 < triangles.size(); i += 3)
    if (mesh.uv2[size_t(triangles[i])].x != mark) kept.insert(kept.end(), &triangles[i], &triangles[i] + 3);
  return kept;
}

}  // namespace

void MergeMesh::Start() {
  if (mergeOnStart) MergeMeshNow();
}

void MergeMesh::MergeMeshNow() {
  Begin();
  while (AddLevel()) continue;
}

Task MergeMesh::MergeByLevels() {
  Begin();
  do co_await NextFrame();
  while (AddLevel());
}

void MergeMesh::Begin() {
  materials.clear();
  pieces.clear();
  levels.clear();
  for (Object* child : object->Children()) AddTR(*child, Mat4(1), *child);
  const bool hasPlants = std::ranges::any_of(pieces, [](const Piece& piece) { return piece.plants >= 0; });
  foreignPlants = hasPlants ? Climate::ForeignPlants() : std::nullopt;

  Renderer* renderer = object->Get<Renderer>();
  if (!renderer) renderer = object->Add<Renderer>();
  renderer->mesh = viewpoint ? MergeSeenFrom(object->ToLocal(viewpoint->Position()), 1) : Merge(0);
  renderer->SetMaterials(materials);
}

void MergeMesh::ShowActive() {
  Mesh* merged = object->Require<Renderer>().mesh.get();
  for (const auto& parts : levels) {
    Triangulate(*merged, parts);
    merged = merged->coarse.get();
  }
}

/// Materials of one name count as one.
int MergeMesh::SubmeshOf(const std::shared_ptr<Material>& material) {
  if (!material) return -1;
  const auto known = std::ranges::find(materials, material->name, &Material::name);
  const int submesh = int(known - materials.begin());
  if (known == materials.end()) materials.push_back(material);
  return submesh;
}

/// Collects an object with all that lies below it.
void MergeMesh::AddTR(Object& part, const Mat4& parentPlacement, Object& child) {
  if (!part.IsActiveSelf() || part.name == "x") return;
  const Mat4 placement = parentPlacement * Compose(part.LocalPosition(), part.LocalRotation(), part.LocalScale());
  if (Renderer* renderer = part.Get<Renderer>(); renderer && renderer->mesh) {
    Piece& piece = pieces.emplace_back(Piece{&child, renderer->mesh, placement, {}});
    for (const auto& material : renderer->SharedMaterials()) {
      if (material && material->name == "land/flora") piece.plants = int(piece.submeshOfSlot.size());
      piece.submeshOfSlot.push_back(SubmeshOf(material));
    }
    renderer->Enable(false);
  }
  for (Object* below : part.Children()) AddTR(*below, placement, child);
}

/// Adds the mesh for where a piece next changes with the distance, if any does.
bool MergeMesh::AddLevel() {
  Mesh* coarsest = object->Require<Renderer>().mesh.get();
  while (coarsest->coarse) coarsest = coarsest->coarse.get();
  if (coarsest->coarseDistance > 0) coarsest->coarse = Merge(coarsest->coarseDistance);
  return coarsest->coarse != nullptr;
}

/// The pieces as they look from a distance.
std::shared_ptr<Mesh> MergeMesh::Merge(float distance) {
  std::vector<const Mesh*> parts;
  std::optional<float> nextChange;
  for (const Piece& piece : pieces) {
    parts.push_back(&piece.mesh->AtDistance(distance));
    if (parts.back()->coarse)
      nextChange = std::min(parts.back()->coarseDistance, nextChange.value_or(parts.back()->coarseDistance));
  }
  std::shared_ptr<Mesh> merged = Join(std::move(parts));
  merged->coarseDistance = nextChange.value_or(0);
  return merged;
}

/// The same for a group that is seen from one side: `remoteness` times as far away as the eye is.
std::shared_ptr<Mesh> MergeMesh::MergeSeenFrom(Vec3 eye, float remoteness) {
  constexpr float kMostRemote = 8;
  std::vector<const Mesh*> parts;
  for (const Piece& piece : pieces)
    parts.push_back(&piece.mesh->AtDistance(remoteness * Distance(eye, Vec3(piece.placement[3]))));
  const bool isCoarsest = std::ranges::none_of(parts, [](const Mesh* part) { return part->coarse != nullptr; });
  std::shared_ptr<Mesh> merged = Join(std::move(parts));
  if (!isCoarsest && remoteness < kMostRemote) {
    merged->coarse = MergeSeenFrom(eye, 2 * remoteness);
    merged->coarseDistance = 1.6f * remoteness * Distance(eye, merged->bounds.Center());
  }
  return merged;
}

std::shared_ptr<Mesh> MergeMesh::Join(std::vector<const Mesh*> parts) {
  auto merged = std::make_shared<Mesh>();
  size_t size = 0;
  for (const Mesh* part : parts) size += part->vertices.size();
  merged->vertices.reserve(size);
  merged->normals.reserve(size);
  merged->uv = JoinArrays(parts, &Mesh::uv, Vec2(0), size);
  merged->uv2 = JoinArrays(parts, &Mesh::uv2, Vec2(0), size);
  merged->colors = JoinArrays(parts, &Mesh::colors, kWhite, size);
  merged->tangents = JoinArrays(parts, &Mesh::tangents, Vec4(1, 0, 0, 0), size);
  for (size_t i = 0; i < parts.size(); ++i) {
    const Mat4& placement = pieces[i].placement;
    const glm::mat3 normalMatrix = NormalMatrix(placement);
    for (const Vec3& vertex : parts[i]->vertices) merged->vertices.push_back(TransformPoint(placement, vertex));
    for (const Vec3& normal : parts[i]->normals) merged->normals.push_back(Normalize(normalMatrix * normal));
    merged->normals.resize(merged->vertices.size(), kUp);
  }
  Triangulate(*merged, parts);
  levels.push_back(std::move(parts));
  return merged;
}

/// Gives the merged vertices the triangles of all pieces that are on.
void MergeMesh::Triangulate(Mesh& merged, const std::vector<const Mesh*>& parts) const {
  size_t corners = 0;
  for (const Mesh* part : parts) corners += size_t(3 * part->TriangleCount());
  merged.submeshes.resize(materials.size());
  for (std::vector<int>& triangles : merged.submeshes) {
    triangles.clear();
    triangles.reserve(corners / materials.size());
  }
  int first = 0;
  for (size_t i = 0; i < parts.size(); first += int(parts[i++]->vertices.size())) {
    const Piece& piece = pieces[i];
    if (!piece.child || !piece.child->IsActiveSelf()) continue;
    const Mesh& part = *parts[i];
    for (size_t slot = 0; slot < std::min(part.submeshes.size(), piece.submeshOfSlot.size()); ++slot) {
      if (piece.submeshOfSlot[slot] < 0) continue;
      const std::vector<int>* triangles = &part.submeshes[slot];
      std::vector<int> native;
      if (int(slot) == piece.plants && foreignPlants && !part.uv2.empty())
        triangles = &(native = Prune(part, *triangles, *foreignPlants));
      AppendTriangles(merged.submeshes[size_t(piece.submeshOfSlot[slot])], *triangles, first,
                      IsMirroring(piece.placement));
    }
  }
  merged.Apply();
}
