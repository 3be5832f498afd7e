/*
 * Gathers the meshes below the object as pieces and joins them into a chain of merged meshes, from
 * the nearest level of detail to the coarsest. AddTR fills `pieces` and `materials`, Merge or
 * MergeSeenFrom picks a mesh per piece for each level, and Join copies the vertices and has
 * Triangulate write the indices. The lists are kept, so that ShowActive can rewrite the indices
 * alone. Each level's parts must stay in the order of `pieces`.
 */
#include "world/meshes/MergeMesh.h"

#include "engine/render/Orientation.h"
#include "engine/render/Renderer.h"
#include "world/palms/Climate.h"

COMPONENT(MergeMesh, FIELDS(mergeOnStart, viewpoint), MESSAGES(MergeMeshNow));

namespace {

/// Copies a piece's vertex array to its place in the merged one, which stays empty for as long as all pieces lack it.
template <class T>
void Place(std::vector<T>& merged, size_t first, size_t total, const std::vector<T>& values, T absent) {
  if (values.empty()) return;
  // The first piece that has the array sizes it for the whole mesh; pieces without it keep
  // `absent` at their places.
  merged.resize(total, absent);
  std::ranges::copy(values, merged.begin() + first);
}

/// Drops the plants that carry this mark.
void Prune(std::vector<int>& triangles, const std::vector<Vec2>& marks, float mark) {
  // Closes the gaps in place, as `kept` never overtakes `corner`. A triangle's first corner
  // decides for all three: of triangles marked 1, 2, 1, pruning 2 moves the third to index 3.
  auto kept = triangles.begin();
  for (auto corner = triangles.begin(); corner != triangles.end(); corner += 3)
    if (marks[size_t(*corner)].x != mark) kept = std::copy_n(corner, 3, kept);
  triangles.erase(kept, triangles.end());
}

}  // namespace

void MergeMesh::Start() {
  if (mergeOnStart) MergeMeshNow();
}

void MergeMesh::MergeMeshNow() {
  // The three are cleared together, since slots hold indices into `materials` and the levels run
  // parallel to `pieces`.
  materials.clear();
  pieces.clear();
  levels.clear();
  // Starts from the identity, because this object's own renderer applies its transform to the
  // merged mesh.
  for (Object* child : object->Children()) AddTR(*child, Mat4(1), *child);
  Renderer* renderer = object->Get<Renderer>();
  if (!renderer) renderer = object->Add<Renderer>();
  renderer->mesh = viewpoint ? MergeSeenFrom(object->ToLocal(viewpoint->Position()), 1) : Merge(0);
  renderer->SetMaterials(materials);
}

void MergeMesh::ShowActive() {
  Mesh* merged = object->Require<Renderer>().mesh.get();
  // Join stores a level before the next coarser one is built, so `levels` runs in step with the
  // `coarse` chain.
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
  // A part that is off now does not become a piece, so ShowActive cannot bring it back; that takes
  // a new merge.
  if (!part.IsActiveSelf() || part.name == "x") return;
  const Mat4 placement = parentPlacement * Compose(part.LocalPosition(), part.LocalRotation(), part.LocalScale());
  if (Renderer* renderer = part.Get<Renderer>(); renderer && renderer->mesh) {
    Piece& piece = pieces.emplace_back(Piece{&child, renderer->mesh, placement, {}});
    for (const auto& material : renderer->SharedMaterials()) piece.submeshOfSlot.push_back(SubmeshOf(material));
    renderer->Enable(false);
  }
  for (Object* below : part.Children()) AddTR(*below, placement, child);
}

/// The pieces as they look from a distance, with a coarser mesh for wherever one of them next changes.
std::shared_ptr<Mesh> MergeMesh::Merge(float distance) {
  std::vector<const Mesh*> parts;
  std::optional<float> nextChange;
  for (const Piece& piece : pieces) {
    parts.push_back(&piece.mesh->AtDistance(distance));
    // The smallest distance wins. Pieces that change at 50 and 80 give merged meshes for 0, 50 and
    // 80. The recursion relies on AtDistance(50) returning the coarser mesh already.
    if (parts.back()->coarse)
      nextChange = std::min(parts.back()->coarseDistance, nextChange.value_or(parts.back()->coarseDistance));
  }
  std::shared_ptr<Mesh> merged = Join(std::move(parts));
  if (nextChange) {
    merged->coarse = Merge(*nextChange);
    merged->coarseDistance = *nextChange;
  }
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
  // `remoteness` runs 1, 2, 4, 8, so there are at most four levels.
  if (!isCoarsest && remoteness < kMostRemote) {
    merged->coarse = MergeSeenFrom(eye, 2 * remoteness);
    // With the centre 100 away, the changes come at 160, 320 and 640.
    merged->coarseDistance = 1.6f * remoteness * Distance(eye, merged->bounds.Center());
  }
  return merged;
}

std::shared_ptr<Mesh> MergeMesh::Join(std::vector<const Mesh*> parts) {
  auto merged = std::make_shared<Mesh>();
  size_t total = 0;
  for (const Mesh* part : parts) total += part->vertices.size();
  merged->vertices.reserve(total);
  // The normals get their full size at once, but the vertices are only reserved, because their
  // growing size gives each piece its `first`.
  merged->normals.resize(total, kUp);
  for (size_t i = 0; i < parts.size(); ++i) {
    const Mesh& part = *parts[i];
    const Mat4& placement = pieces[i].placement;
    const glm::mat3 normalMatrix = NormalMatrix(placement);
    const size_t first = merged->vertices.size();
    for (const Vec3& vertex : part.vertices) merged->vertices.push_back(TransformPoint(placement, vertex));
    std::ranges::transform(part.normals, merged->normals.begin() + first,
                           [&](Vec3 normal) { return Normalize(normalMatrix * normal); });
    Place(merged->uv, first, total, part.uv, Vec2(0));
    Place(merged->uv2, first, total, part.uv2, Vec2(0));
    Place(merged->colors, first, total, part.colors, kWhite);
    Place(merged->tangents, first, total, part.tangents, Vec4(1, 0, 0, 0));
  }
  Triangulate(*merged, parts);
  // Moved only now, after Triangulate has read it.
  levels.push_back(std::move(parts));
  return merged;
}

/// Gives the merged vertices the triangles of all pieces that are on.
void MergeMesh::Triangulate(Mesh& merged, const std::vector<const Mesh*>& parts) const {
  merged.submeshes.resize(materials.size());
  for (std::vector<int>& triangles : merged.submeshes) triangles.clear();
  int first = 0;
  // `first` advances past skipped pieces too, since their vertices stay in the mesh: after pieces
  // of 4 and 6 vertices the third begins at 10.
  for (size_t i = 0; i < parts.size(); first += int(parts[i++]->vertices.size())) {
    const Piece& piece = pieces[i];
    if (!piece.child || !piece.child->IsActiveSelf()) continue;
    for (size_t slot = 0; slot < std::min(parts[i]->submeshes.size(), piece.submeshOfSlot.size()); ++slot) {
      // A mirrored placement reverses the winding of triangles, so AppendTriangles is told of it.
      if (const int submesh = piece.submeshOfSlot[slot]; submesh >= 0)
        AppendTriangles(merged.Triangles(submesh), parts[i]->submeshes[slot], first, IsMirroring(piece.placement));
    }
  }
  // Done anew on each call, because the index lists have just been rebuilt with all plants in
  // them.
  const auto flora = std::ranges::find(materials, std::string("land/flora"), &Material::name);
  if (flora != materials.end() && !merged.uv2.empty())
    if (const auto foreign = Climate::ForeignPlants())
      Prune(merged.submeshes[size_t(flora - materials.begin())], merged.uv2, *foreign);
  merged.Apply();
}
