/*
 * Each call to `Draw` rebuilds the frame's list in four steps, and each step reads what the one
 * before left in the members. `Collect` fills `items` with the visible sub-meshes, `Sort` orders
 * pointers to them, `Group` chains the ones that can share a draw call through `Item::next`, and
 * `Merge` writes those chains into one vertex and index stream. The batches are then painted in
 * order. `items` must not grow after `Sort`, since `sorted` and `batches` point into it.
 */
#include "engine/render/gl/DrawList.h"

#include <span>
#include <tuple>

#include "engine/render/Frustum.h"
#include "engine/render/Orientation.h"
#include "engine/scene/Object.h"

namespace {

/// Above this, a draw call of its own is cheaper than moving the vertices every frame.
constexpr size_t kMaxBatchedVertices = 400;
/// How many batches back a transparent item looks for one to join.
constexpr int kLookBack = 32;
/// Flat things closer in depth than this count as level, whatever rounding did to them.
constexpr float kDepthStep = 1.0f / 8192;

constexpr PropertyName kClipMinX = "_ClipMinX", kClipMaxX = "_ClipMaxX";
constexpr PropertyName kClipMinY = "_ClipMinY", kClipMaxY = "_ClipMaxY";
constexpr PropertyName kTiling = "_MainTex_ST";
/// Set by solid materials whose shader leaves holes, which their shadows must have too.
constexpr PropertyName kCutOut = "_CutOut";
// It needs static storage, because items keep its address until they are drawn.
constexpr Mat4 kIdentity(1);

bool IsOpaque(const Material& material) { return material.queue <= Material::kLastOpaqueQueue; }

bool Belongs(const Material* material, const View& view) {
  return material && (!view.only || material->GetFloat(*view.only) != 0);
}

// The comparisons are strict, so rectangles that only share an edge do not overlap: 0 to 10 and 10
// to 20 fail at 10 < 10.
bool Overlap(const Rect& a, const Rect& b) {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

/// The pixels that a box may cover.
Rect AreaOf(const Bounds& box, const View& view) {
  Vec2 low(1), high(-1);
  // Each bit of `corner` picks the low or high end of one axis. A flat box has the same z at both
  // ends, so its first four corners are enough.
  for (int corner = 0; corner < (box.min.z == box.max.z ? 4 : 8); ++corner) {
    const Vec4 projected =
        view.viewProjection * Vec4((corner & 1 ? box.max : box.min).x, (corner & 2 ? box.max : box.min).y,
                                   (corner & 4 ? box.max : box.min).z, 1);
    // Dividing by w means nothing for a corner level with the eye or behind it, so the box is
    // taken to cover the whole view.
    if (projected.w <= 0) return view.pixels;
    low = glm::min(low, Vec2(projected) / projected.w);
    high = glm::max(high, Vec2(projected) / projected.w);
  }
  const Vec2 half = Vec2(view.pixels.width, view.pixels.height) / 2.0f;
  low = glm::round((glm::max(low, -1.0f) + 1.0f) * half);
  // Clamping to the view and to `low` keeps the size from going negative. In a view 800 wide, -0.5
  // to 0.25 becomes 200 to 500, and a box wholly off one side gets width 0.
  high = glm::max(low, glm::round((glm::min(high, 1.0f) + 1.0f) * half));
  return {view.pixels.x + low.x, view.pixels.y + low.y, high.x - low.x, high.y - low.y};
}

/// The material's clip rectangle at the depth of `bounds`, unless that would cut nothing off them.
std::optional<Bounds> ClipOf(const Material& material, const Bounds& bounds) {
  // The left edge alone decides whether the material clips at all; the other three are read only
  // once it is found.
  const Vec4* left = material.FindValue(kClipMinX);
  if (!left) return std::nullopt;
  Bounds clip{{left->x, material.GetFloat(kClipMinY), bounds.min.z},
              {material.GetFloat(kClipMaxX), material.GetFloat(kClipMaxY), bounds.max.z}};
  if (clip.Contains(bounds.min) && clip.Contains(bounds.max)) return std::nullopt;
  return clip;
}

// Opaque things sort near to far and the rest far to near: distances 5 and 20 rank as 5, 20 when
// opaque and as -20, -5 otherwise. An orthographic view counts depth in whole steps, so that level
// things tie and `Sort` falls back on their serial.
float RankOf(const Material& material, Vec3 center, const View& view) {
  const Vec3 offset = center - Vec3(view.eye[3]);
  const float depth =
      view.orthographic ? std::round(glm::dot(offset, Vec3(view.eye[2])) / kDepthStep) : glm::length(offset);
  return IsOpaque(material) ? depth : -depth;
}

}  // namespace

void DrawList::Draw(const View& view, Painter& painter) {
  Collect(view);
  Sort();
  Group();
  Merge();
  // A software rasteriser can begin with the solid things of the world while the rest is prepared.
  bool begun = !Graphics::IsSoftware() || view.orthographic || view.only;
  for (const Batch& batch : batches) {
    const Item& item = *batch.first;
    // The flush happens at most once, before the first batch whose queue lies past `kOpaqueQueue`.
    if (!begun && item.material->queue > Material::kOpaqueQueue) {
      glFlush();
      begun = true;
    }
    painter.SetClip(item.clip);
    // A second item means that `Merge` has put the batch into `stream`, already in world space. A
    // lone item is drawn from its own mesh with its own matrix.
    if (item.next) {
      painter.DrawBatch(stream, batch.range, *item.material);
    } else {
      painter.Draw(*item.mesh, item.submesh, *item.material, *item.model);
    }
  }
  // The painter outlives this call, so the last batch's clip must not stay set.
  painter.SetClip(std::nullopt);
}

void DrawList::Collect(const View& view) {
  items.clear();
  const Frustum frustum(view.viewProjection);
  for (Renderer* renderer : Renderer::All()) {
    if (!view.layers.Has(renderer->object->Layer())) continue;
    // This spares the work on bounds for renderers that the view leaves out; `AddItems` asks again
    // for each sub-mesh's material.
    if (view.only && !Belongs(renderer->SharedMaterial().get(), view)) continue;
    const Bounds bounds = renderer->WorldBounds();
    if (!frustum.Touches(bounds)) continue;
    const float distance = std::max(Distance(bounds.Center(), Vec3(view.eye[3])) * view.remoteness, view.leastDistance);
    if (renderer->cullDistance > 0 && distance > renderer->cullDistance) continue;
    // Size is judged relative to distance: with `leastSize` 0.01 at distance 200, a box whose
    // diagonal is under 2 is dropped. Multiplying instead of dividing copes with a distance of
    // zero.
    if (view.leastSize > 0 && Distance(bounds.min, bounds.max) < view.leastSize * distance) continue;
    if (const Mesh* mesh = renderer->Geometry(view.eye, distance)) AddItems(*renderer, *mesh, bounds, view);
  }
}

void DrawList::AddItems(Renderer& renderer, const Mesh& mesh, const Bounds& bounds, const View& view) {
  Painter::statistics.renderers += 1;
  // Text and sprites are worth merging at any size: they are often new each frame anyway.
  const bool small =
      mesh.submeshes.size() == 1 && (mesh.vertices.size() <= kMaxBatchedVertices || mesh.normals.empty());
  for (int submesh = 0; submesh < int(mesh.submeshes.size()); ++submesh) {
    // Sub-meshes beyond the last material reuse it: three sub-meshes with two materials take 0, 1
    // and 1.
    const Material* material = renderer.SharedMaterial(std::min(submesh, renderer.MaterialCount() - 1)).get();
    if (!Belongs(material, view)) continue;
    if (view.standIn && IsOpaque(*material) && material->GetFloat(kCutOut) == 0) material = view.standIn;
    const Shader::Program* program = material->shader ? material->shader->Compiled() : nullptr;
    if (!program || mesh.submeshes[submesh].empty()) continue;

    Item item{&mesh,          submesh,
              material,       renderer.IsInWorldSpace() ? &kIdentity : &renderer.object->WorldMatrix(),
              renderer.order, RankOf(*material, bounds.Center(), view),
              renderer.serial};
    if (const std::optional<Bounds> clip = ClipOf(*material, bounds)) {
      if (!clip->Intersects(bounds)) continue;
      item.clip = AreaOf(*clip, view);
    }
    // Only the overlap test in `FindBatchFor` reads the area, and it skips opaque items.
    if (!IsOpaque(*material)) item.area = AreaOf(bounds, view);
    if (small && material->shader->AllowsBatching()) item.batchKey = Painter::BatchKey(*material, *program);
    items.push_back(item);
  }
}

// Serial and sub-mesh settle ties, which gives equal ranks a fixed order although the sort is not
// stable.
void DrawList::Sort() {
  sorted.clear();
  for (Item& item : items) sorted.push_back(&item);
  std::ranges::sort(sorted, [](const Item* a, const Item* b) {
    return std::tie(a->material->queue, a->order, a->rank, a->serial, a->submesh) <
           std::tie(b->material->queue, b->order, b->rank, b->serial, b->submesh);
  });
}

void DrawList::Group() {
  batches.clear();
  for (Item* item : sorted) {
    // The pointer leads into `batches` and is good only until the next `push_back`, so it is used
    // at once.
    if (Batch* batch = item->batchKey ? FindBatchFor(*item) : nullptr) {
      batch->last->next = item;
      batch->last = item;
    } else {
      batches.push_back({item, item});
    }
  }
}

/// Joining an earlier batch draws the item sooner, which is safe while it passes nothing that it overlaps.
DrawList::Batch* DrawList::FindBatchFor(const Item& item) {
  const auto sameClip = [&](const std::optional<Rect>& clip) {
    if (!clip || !item.clip) return !clip && !item.clip;
    return clip->x == item.clip->x && clip->y == item.clip->y && clip->width == item.clip->width &&
           clip->height == item.clip->height;
  };
  const bool opaque = IsOpaque(*item.material);
  // Opaque items may search every batch, others only the latest: with 50 batches, 49 down to 18.
  const int oldest = opaque ? 0 : std::max(0, int(batches.size()) - kLookBack);
  for (int index = int(batches.size()) - 1; index >= oldest; --index) {
    const Item& first = *batches[index].first;
    // Batches follow the sorted order, so nothing further back can match once the queue differs.
    // Opaque items must also keep to their `order`, as no overlap test guards them.
    if (first.material->queue != item.material->queue || (opaque && first.order != item.order)) break;
    // This comes before the overlap test because the item goes to the end of the batch it joins,
    // and so still covers that batch's own items.
    if (first.batchKey == item.batchKey && sameClip(first.clip)) return &batches[index];
    // Say a text at 40 to 50 could join a batch that lies before an image. It may pass an image at
    // 20 to 30, but one at 35 to 45 would then cover it, so it starts a new batch.
    for (const Item* passed = &first; passed && !opaque; passed = passed->next) {
      if (Overlap(passed->area, item.area)) return nullptr;
    }
  }
  return nullptr;
}

// All merged batches share one upload, each as its own run of indices. Lone items are left out.
void DrawList::Merge() {
  vertices.clear();
  indices.clear();
  for (Batch& batch : batches) {
    if (!batch.first->next) continue;
    batch.range.first = int(indices.size());
    for (const Item* item = batch.first; item; item = item->next) AppendToStream(*item);
    batch.range.count = int(indices.size()) - batch.range.first;
  }
  if (!indices.empty()) stream.Upload(vertices, indices, GL_STREAM_DRAW);
}

// A batch is drawn with its first item's material and no matrix, so each item's transform, tint
// and tiling are worked into its vertices here.
void DrawList::AppendToStream(const Item& item) {
  const Mat4& model = *item.model;
  const glm::mat3 linear(model), normalMatrix = NormalMatrix(model);
  const Color tint = item.material->GetColor();
  const Vec4* placement = item.material->FindValue(kTiling);
  const size_t first = vertices.size();
  GpuVertex::Append(vertices, *item.mesh);
  for (GpuVertex& vertex : std::span(vertices).subspan(first)) {
    vertex.position = linear * vertex.position + Vec3(model[3]);
    vertex.normal = normalMatrix * vertex.normal;
    vertex.color *= tint;
    // Scale is in x and y, offset in z and w: a tiling of (2, 2, 0.5, 0) takes (0.25, 1) to (1,
    // 2).
    if (placement) vertex.uv = vertex.uv * Vec2(*placement) + Vec2(placement->z, placement->w);
  }
  // Indices count from the mesh's own first vertex, so they are shifted by `first`. A mirroring
  // matrix reverses the winding, which has to be made up for.
  AppendTriangles(indices, item.mesh->submeshes[item.submesh], int(first), IsMirroring(model));
}
